/*
 * Runs `nextStackState` with actions of each type and compares the stack that comes out with the
 * one that went in. Stacks are written as strings of route names, and `namesOf` or `shown` writes
 * the result in the same way, so a table row reads as before and after. Keys are made anew for
 * every route, so a test takes them from the stack it has built, by place. Where an action is to
 * change nothing, the result must be the same object, not an equal one.
 */
import { Conversation } from '../../messaging/conversations/Conversation';
import type { RouteName } from '../../start/routes';
import {
  backAction,
  doneAction,
  fromOutsideAction,
  navigateAction,
  resetAction,
  setParamsAction,
} from './navigationActions';
import type { GivenParams } from './RouteParams';
import { nextStackState } from './rootRouter';
import { makeRoute, StackState } from './StackState';
import { followForm } from './unfinishedForms';

/** A stack written as its routes' names, bottom first; "Conversation:a" is one that shows conversation a. */
function stack(names: string): StackState {
  // No index is given, so the last route is the active one: "Conversations Conversation:a" has two
  // routes and the index 1.
  return new StackState(
    names.split(' ').map((name) => {
      const [routeName, title] = name.split(':');
      return makeRoute(routeName as RouteName, title === undefined ? undefined : { title });
    }),
  );
}

/**
 * Has the same parameters as "Conversation:a" in a written stack, so the two count as the same
 * place.
 */
const openA = navigateAction('Conversation' as RouteName, { title: 'a' });

function namesOf({ routes, index }: StackState): string {
  // Every stack written out here is thereby also checked for having its top route active.
  expect(index).toBe(routes.length - 1);
  return routes
    .map(({ routeName, params }) => [routeName, params?.title].filter(Boolean).join(':'))
    .join(' ');
}

// More than the closed route may go. With "Conversations CreateConversation Conversation:a",
// closing place 2 also takes away the form at place 1, but as the bottom route the same form
// stays, since a stack is never empty. A second "Conversation:a" further down leaves together with
// the one that is closed. Closing place 1 under two other screens takes those along.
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

describe('from outside', () => {
  // Each call makes a new model, so two chats with the id "b" are the same only by content, never
  // by identity.
  const chat = (id: string) => ({ conversation: Object.assign(new Conversation(), { id }) });
  const arriving = {
    call: [navigateAction('Call', { callId: 'a' })],
    chat: [navigateAction('Conversations'), navigateAction('Conversation', chat('b'))],
    people: [navigateAction('People')],
  };
  // What `followForm` returns is kept here and called after each test, so that no form of one test
  // counts in the next. `splice(0)` empties the list, and each function runs once.
  const leaveForms: (() => void)[] = [];
  afterEach(() => leaveForms.splice(0).forEach((leave) => void leave()));

  /** "Conversation:a" shows chat a, and something is written in "LabelEdit*". */
  function open(names: string): StackState {
    const routes = names.split(' ').map((name) => {
      const [routeName = '', id] = name.replace('*', '').split(':');
      const route = makeRoute(routeName as RouteName, id ? chat(id) : undefined);
      // Every route is registered, but only a name with an asterisk as unfinished.
      leaveForms.push(followForm({ navigation: route, isUnfinished: name.endsWith('*') }));
      return route;
    });
    return new StackState(routes);
  }
  // Writes the conversation's id instead of a title, and no asterisk: "LabelEdit*" comes out as
  // "LabelEdit".
  const shown = ({ routes }: StackState) =>
    routes
      .map(({ routeName, params }) => [routeName, params?.conversation?.id].filter(Boolean).join(':'))
      .join(' ');

  // A call goes on top and leaves all else in place. A chat clears what was opened above the list,
  // except for an unfinished form such as "GroupDetails*" in the last row; there chat b, so far at
  // place 1, ends up on top and is in the stack once. "CreateConversation*" goes all the same when
  // a conversation already lies over it.
  test.each([
    // the stack, what comes, what is left
    ['Conversations Conversation:a GroupDetails', 'call', 'Conversations Conversation:a GroupDetails Call'],
    ['Conversations Conversation:a GroupDetails', 'chat', 'Conversations Conversation:b'],
    ['Conversations CreateConversation* Conversation:a', 'chat', 'Conversations Conversation:b'],
    ['Conversations Settings LabelEdit*', 'people', 'Conversations Settings LabelEdit People'],
    [
      'Conversations Conversation:b GroupDetails* GroupMembers Conversation:a',
      'chat',
      'Conversations GroupDetails Conversation:b',
    ],
  ] as const)('into "%s" a %s makes it "%s"', (before, what, after) => {
    expect(shown(nextStackState(open(before), fromOutsideAction(...arriving[what])))).toBe(after);
  });

  test('a form that is done leaves from under what has come over it, and the user who has gone on stays', () => {
    const choosing = open('Conversations CreateConversation*');
    const form = choosing.routes[1]!.key;
    const called = nextStackState(choosing, fromOutsideAction(...arriving.call));
    // Going back from the call leaves the form below it, unlike going back from a conversation
    // opened over "CreateConversation". `toEqual` compares the keys too, so these are the former
    // routes and not new ones.
    expect(nextStackState(called, backAction(called.routes[2]!.key)).routes).toEqual(choosing.routes);
    expect(shown(nextStackState(called, doneAction(form)))).toBe('Conversations Call');
    expect(shown(nextStackState(choosing, doneAction(form)))).toBe('Conversations');
    // This screen is opened by a plain navigation and not from outside, so the form being done no
    // longer moves the user.
    const goneOn = nextStackState(choosing, navigateAction('GroupMembers', chat('a')));
    expect(nextStackState(goneOn, doneAction(form))).toBe(goneOn);
  });
});

test('what changes nothing yields the very same stack', () => {
  const state = stack('Conversations Conversation:a');
  const single = stack('Conversations');
  const former = state.routes[1]!.key;

  expect(nextStackState(single, backAction(single.routes[0]!.key))).toBe(single);
  // The top route already shows title "a", in another object with the same content.
  expect(nextStackState(state, openA)).toBe(state);
  // The second press on the back button of a screen that moves out.
  const next = nextStackState(nextStackState(state, backAction(former)), navigateAction('People'));
  // The key belongs to a route that has gone, so neither action may touch "People", which is now
  // in its place.
  expect(nextStackState(next, backAction(former))).toBe(next);
  expect(nextStackState(next, setParamsAction(former, { title: 'late' }))).toBe(next);
});

test('a route is opened once for the same parameters, compared by their content', () => {
  const open = (state: StackState, params?: GivenParams) =>
    nextStackState(state, navigateAction('GlobalSearch', params));
  const event = { id: 1, tags: [{ name: 'a' }] };
  const state = open(stack('CSG'), { event });

  // A new object, equal down to the nested tag, opens nothing. In the next line one nested name
  // differs, which makes three routes: "CSG" and two searches.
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
