/*
 * Pins down how chat addresses are taken apart and built. The first tests cover the questions
 * asked of an address, such as who wrote something or whether it is a phone number; the last ones
 * cover escaping and parsing.
 */
import { ChatHosts } from './chatHosts';
import {
  getConferenceJidFromSipToken,
  getUserJidFromFullJid,
  getUserJidFromGroupJid,
  isGroupJid,
  isPhoneNumberJid,
} from './jidUtils';
import { makeJid, parseJid } from './persistedJid';

const user = `ann@${ChatHosts.ONE_TO_ONE_HOST}`;
const room = `r1@${ChatHosts.GROUP_CONV_HOST}`;

// In a room the author is in the resource, without the device; elsewhere it is the bare address.
// With an empty resource, the room itself is the answer.
test.each([
  ['a member in a room', `${room}/${user}`, true, user],
  ['a member in a room on a device', `${room}/${user}/phone`, true, user],
  ['a user on a device', `${user}/phone`, false, user],
  ['a user on a device named like an address', `${user}/ann@home`, false, user],
  ['a bare address', user, false, user],
  ['an empty resource', `${room}/`, false, room],
])('the author behind %s', (_, jid, isGroup, author) => {
  expect(isGroupJid(jid)).toBe(isGroup);
  expect(getUserJidFromFullJid(jid)).toBe(author);
});

test('an address without a resource names nobody in a room', () => {
  expect(getUserJidFromGroupJid(room)).toBeUndefined();
});

// `number` has to be the first label of the domain: neither a later label nor the part before the
// `@` counts.
test('only the domain makes an address a phone number', () => {
  expect(isPhoneNumberJid('+4670@number.kalvora.example/x')).toBe(true);
  expect(isPhoneNumberJid('+4670@my.number.example')).toBe(false);
  expect(isPhoneNumberJid('number.1@kalvora.example')).toBe(false);
});

test('a group call is addressed by its token', () => {
  // Only the `CR` at the front is lower-cased; the one at the end stays.
  expect(getConferenceJidFromSipToken('CR12CR')).toBe(`cr12CR@${ChatHosts.CONFERENCE_HOST}`);
  expect(getConferenceJidFromSipToken('12')).toBe(`12@${ChatHosts.CONFERENCE_HOST}`);
});

test('an address made of parts is escaped, and parsing its text gives the same', () => {
  // The backslash itself becomes `\5c`, so `\27` in the name turns into `\5c27` and isn't taken
  // for an escape when read back. The domain is decoded to `bücher` and loses its final dot.
  const made = makeJid('ann "o\\27/b"@x', 'xn--bcher-kva.example.', 'phone/1@2');
  expect(made).toEqual({
    local: 'ann\\20\\22o\\5c27\\2fb\\22\\40x',
    domain: 'bücher.example',
    resource: 'phone/1@2',
    bare: 'ann\\20\\22o\\5c27\\2fb\\22\\40x@bücher.example',
    full: 'ann\\20\\22o\\5c27\\2fb\\22\\40x@bücher.example/phone/1@2',
    unescapedLocal: 'ann "o\\27/b"@x',
    unescapedBare: 'ann "o\\27/b"@x@bücher.example',
    unescapedFull: 'ann "o\\27/b"@x@bücher.example/phone/1@2',
    prepped: false,
  });
  expect(parseJid(made.full)).toEqual(made);
});

// The first `@` and the first `/` divide an address, so `a@b@c/d/e` has the domain `b@c` and the
// resource `d/e`. With nothing before it, neither divides: `/a/b` is all domain.
test.each([
  ['', '', '', ''],
  ['rooms.example', '', 'rooms.example', ''],
  ['@rooms.example/', '', '@rooms.example', ''],
  ['/a/b', '', '/a/b', ''],
  ['a@b@c/d/e', 'a', 'b@c', 'd/e'],
  ['a@xn--!.example', 'a', 'xn--!.example', ''],
])('the parts of "%s"', (text, local, domain, resource) => {
  expect(parseJid(text)).toMatchObject({ local, domain, resource, prepped: true });
});
