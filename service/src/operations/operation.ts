import type { Answer, Arguments, OperationName, RemoteServices, ServiceName } from 'core-client/operations';
import * as v from 'valibot';
import type { Connection } from '../connections.ts';
import { Refusal } from '../refusal.ts';
import type { Caller } from '../sessions/sessions.ts';
import type { Site } from '../site.ts';

/** The context of a request, which handlers get beside the arguments. */
export interface Request {
  site: Site;
  connection: Connection;
}

export interface CallerRequest extends Request {
  caller: Caller;
}

/** Who may call the operation: anyone, everybody with a session, or only users, without guests. */
type Access = 'anyone' | 'session' | 'user';

export interface Operation<Result = unknown, Given = unknown> {
  access: Access;
  /** Only for the types: a check drops unknown fields, so it has to name all that are sent. */
  knows?: Fields<Given>;
  /**
   * Checks the arguments and runs the operation in a transaction. A refusal that is thrown undoes its changes; one that
   * is returned keeps them, such as the number of wrong passwords.
   */
  run(request: Request, caller: Caller | undefined, args: unknown[]): Outcome<Result>;
}

type Outcome<Result> = Result | Refusal | Promise<Result>;

type OneOf<Value> = Value extends readonly (infer Item)[] ? OneOf<Item> : Value;
type NamesIn<Value> = Value extends string | number | boolean | null | undefined ? never : keyof Value;
type In<Value, Name> = Value extends unknown ? (Name extends keyof Value ? Value[Name] : never) : never;
// biome-ignore lint/suspicious/noExplicitAny: what a check doesn't look into is kept whole.
type Anything = any;

/** The names of all fields, including nested ones. */
type Fields<Value> = FieldsOfOne<OneOf<Value>>;
type FieldsOfOne<Value> = unknown extends Value
  ? Anything
  : string extends NamesIn<Value>
    ? Anything
    : { [Name in NamesIn<Value>]: Fields<In<Value, Name>> };

/** The handlers of one service. Operations without one are refused. */
export type Handlers<Service extends ServiceName> = {
  [Name in keyof RemoteServices[Service] & string]?: `${Service}.${Name}` extends OperationName
    ? Operation<Answer<`${Service}.${Name}`>, Numbered<Arguments<`${Service}.${Name}`>>>
    : never;
};

type Schemas = readonly v.GenericSchema[];
/** The arguments by their places. */
type Numbered<Arguments extends readonly unknown[]> = Omit<Required<Arguments>, keyof unknown[]>;
type Given<Arguments extends Schemas> = Numbered<{
  [Index in keyof Arguments]: v.InferInput<Arguments[Index]>;
}>;
type Values<Arguments extends Schemas> = { [Index in keyof Arguments]: v.InferOutput<Arguments[Index]> };

function checked<Arguments extends Schemas>(schemas: Arguments, args: unknown[]): Values<Arguments> {
  const result = v.safeParse(
    v.tuple([...schemas]),
    schemas.map((_, index) => args[index]),
  );
  if (result.success) {
    return result.output as Values<Arguments>;
  }
  const [issue] = result.issues;
  // Users see the message about an invalid value. One about a malformed request is only for developers.
  if (issue.kind === 'validation') {
    throw new Refusal(issue.message);
  }
  throw new Refusal(
    'The request is not valid.',
    400,
    `${v.getDotPath(issue) ?? 'arguments'}: ${issue.message}`,
  );
}

export function forAnyone<const Arguments extends Schemas, Result>(
  schemas: Arguments,
  handler: (request: Request, ...args: Values<Arguments>) => Outcome<Result>,
): Operation<Result, Given<Arguments>> {
  return {
    access: 'anyone',
    run: (request, _caller, args) => handler(request, ...(checked(schemas, args) as never)),
  };
}

const forCallers =
  (access: Access) =>
  <const Arguments extends Schemas, Result>(
    schemas: Arguments,
    handler: (request: CallerRequest, ...args: Values<Arguments>) => Outcome<Result>,
  ): Operation<Result, Given<Arguments>> => ({
    access,
    run: (request, caller, args) =>
      handler({ ...request, caller: caller! }, ...(checked(schemas, args) as never)),
  });

/** For users and guests. */
export const forSession = forCallers('session');
/** For users alone. */
export const forUser = forCallers('user');
