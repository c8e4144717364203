import { routeRecord } from './routeTable';
import type { StackRoute } from './StackState';

interface Form {
  readonly navigation: { readonly key: string };
  readonly isUnfinished: boolean;
}

const drawn = new Set<Form>();

/** What is entered in a form is there for as long as that is drawn. Yields the function that ends it. */
export function followForm(form: Form): () => void {
  drawn.add(form);
  return () => drawn.delete(form);
}

/** Whether something is written on the screen of the route. */
export function isUnfinished({ key, routeName }: StackRoute): boolean {
  const models = [...drawn].filter(({ navigation }) => navigation.key === key);
  // One that is only about to be drawn can't tell.
  return models.length > 0 ? models.some((form) => form.isUnfinished) : !!routeRecord(routeName)?.isForm;
}
