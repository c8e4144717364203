/*
 * Checks both directions of the LinkedIn sign-in without a browser: how an opened address is read
 * as an answer, and what the authorization address asks for.
 */
import { getAuthorizationUrl, readAnswer } from './linkedInAuthorization';

const home = 'https://app.kalvora.example/linkedin/callback';

// In the row with `#!`, the parser takes the ending as part of the last value, so the state
// arrives as `s1#!` and has to be cut before it is compared. An empty `error` counts as none.
test.each([
  ['a page of LinkedIn itself', 'https://www.linkedin.com/login?code=c1&state=s1', undefined],
  ['its page that names the way back', `https://www.linkedin.com/login?back=${home}?code=c1`, undefined],
  ['the code', `${home}?code=c1&state=s1`, { code: 'c1' }],
  ['the code with what LinkedIn may add', `${home}?code=c1&state=s1#!`, { code: 'c1' }],
  ['the answer to another question', `${home}?code=c1&state=s0`, { error: 'csrf' }],
  ['an answer without a question', `${home}?code=c1`, { error: 'csrf' }],
  ['a refusal', `${home}?error=denied&state=s1`, { error: `${home}?error=denied&state=s1` }],
  ['an empty refusal', `${home}?error=&code=c1&state=s1`, { code: 'c1' }],
])('LinkedIn opens %s', (_, address, answer) => {
  expect(readAnswer(address, 's1')).toEqual(answer);
});

test('LinkedIn is asked with the address to which it is to answer', () => {
  // Parsing the address back undoes the percent-encoding, so the plain values can be compared.
  const { searchParams } = new URL(getAuthorizationUrl('s1'));
  expect(Object.fromEntries(searchParams)).toEqual({
    response_type: 'code',
    client_id: '',
    scope: 'r_liteprofile r_emailaddress',
    state: 's1',
    redirect_uri: home,
  });
});
