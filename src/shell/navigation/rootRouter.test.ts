import type { RouteName } from '../../start/routes';
import { backAction, navigateAction, overForm, resetAction, setParamsAction } from './navigationActions';
import type { GivenParams } from './RouteParams';
import { nextStackState } from './rootRouter';
import { makeRoute, StackState } from './StackState';

/** A stack written as its routes' names, bottom first; "Conversation:a" is one that shows conversation a. */
function stack(names: string): StackState {
  return new StackState(
    names.split(' ').map((name) => {
      const [routeName, title] = name.split(':');
      return makeRoute(routeName as RouteName, title === undefined ? undefined : { title });
    }),
  );
}

const openA = navigateAction('Conversation' as RouteName, { title: 'a' });

function namesOf({ routes, index }: StackState): string {
  expect(index).toBe(routes.length - 1);
  return routes
    .map(({ routeName, params }) => [routeName, params?.title].filter(Boolean).join(':'))
    .join(' ');
}

test.each([
  // the stack, the place of the route that is closed, what is left
  ['Conversations Conversation:a Conversation:b', 2, 'Conversations Conversation:a'],
  ['Conversations CreateConversation Conversation:a', 2, 'Conversations'],
  ['Conversations Conversation:a PersonDetails Conversation:a', 3, 'Conversations PersonDetails'],
  ['CreateConversation Conversation:a', 1, 'CreateConversation'],
  ['Conversations Conversation:a GroupDetails GroupMembers', 1, 'Conversations'],
  // The closed route is one of those that leave with the top.
  ['Conversations CreateConversation Conversation:a GroupDetails', 1, 'Conversations'],
  ['Conversations Conversation:a PersonDetails Conversation:a', 1, 'Conversations'],
])('going back in "%s" from place %i leaves "%s"', (before, place, after) => {
  const state = stack(before);
  expect(namesOf(nextStackState(state, backAction(state.routes[place]!.key)))).toBe(after);
});

test('a call or notification that comes while people are chosen leads back to the choice', () => {
  const choosing = stack('Conversations CreateConversation');
  const interrupted = nextStackState(choosing, overForm(openA));
  const back = nextStackState(interrupted, backAction(interrupted.routes[2]!.key));
  expect(back.routes).toEqual(choosing.routes);
});

test('what changes nothing yields the very same stack', () => {
  const state = stack('Conversations Conversation:a');
  const single = stack('Conversations');
  const former = state.routes[1]!.key;

  expect(nextStackState(single, backAction(single.routes[0]!.key))).toBe(single);
  expect(nextStackState(state, openA)).toBe(state);
  // The second press on the back button of a screen that moves out.
  const next = nextStackState(nextStackState(state, backAction(former)), navigateAction('People'));
  expect(nextStackState(next, backAction(former))).toBe(next);
  expect(nextStackState(next, setParamsAction(former, { title: 'late' }))).toBe(next);
});

test('a route is opened once for the same parameters, compared by their content', () => {
  const open = (state: StackState, params?: GivenParams) =>
    nextStackState(state, navigateAction('GlobalSearch', params));
  const event = { id: 1, tags: [{ name: 'a' }] };
  const state = open(stack('CSG'), { event });

  expect(open(state, { event: { id: 1, tags: [{ name: 'a' }] } })).toBe(state);
  expect(open(state, { event: { id: 1, tags: [{ name: 'b' }] } }).routes).toHaveLength(3);
  expect(open(state).routes).toHaveLength(3);
});

test('a reset makes every route anew, and parameters are added to those that a route has', () => {
  const state = nextStackState(stack('Initial'), resetAction(navigateAction('Conversations'), openA));
  expect(namesOf(state)).toBe('Conversations Conversation:a');
  expect(new Set(state.routes.map(({ key }) => key)).size).toBe(2);

  const changed = nextStackState(state, setParamsAction(state.routes[1]!.key, { searchText: 'x' }));
  expect(changed.routes[1]).toMatchObject({
    key: state.routes[1]!.key,
    params: { title: 'a', searchText: 'x' },
  });
});
