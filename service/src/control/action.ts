import * as v from 'valibot';
import { Refusal } from '../refusal.ts';
import type { Site } from '../site.ts';

export interface Action<Input, Result> {
  run(site: Site, input: Input): Result;
}

/** An event that no client causes. Its input is checked, since it may come from a shell. */
export function action<Schema extends v.GenericSchema, Result>(
  schema: Schema,
  happen: (site: Site, input: v.InferOutput<Schema>) => Result,
): Action<v.InferInput<Schema>, Result> {
  return {
    run(site, input) {
      const checked = v.safeParse(schema, input);
      if (checked.success) {
        return happen(site, checked.output);
      }
      const [issue] = checked.issues;
      throw new Refusal(`${v.getDotPath(issue) ?? 'input'}: ${issue.message}`);
    },
  };
}
