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

/** Whether something is written on the screen of the route with the key. */
export function isUnfinished(routeKey: string): boolean {
  return [...drawn].some((form) => form.navigation.key === routeKey && form.isUnfinished);
}
