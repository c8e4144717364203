/** A request is refused. The message is for the client. */
export class Refusal extends Error {
  readonly code: number;
  readonly detail: string | undefined;

  constructor(message: string, code = 400, detail?: string) {
    super(message);
    this.code = code;
    this.detail = detail;
  }
}

export const notFound = (what: string) => new Refusal(`There is no such ${what}.`, 404);
