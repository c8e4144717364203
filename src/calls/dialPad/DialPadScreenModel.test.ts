/*
 * Types into the dial pad's model against a mocked price service whose answers are held back, so
 * the test decides when each request ends and what is typed meanwhile.
 */
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { service, settle, startCalls } from '../../testing/steeredCalls';
import { DialPadScreenModel } from './DialPadScreenModel';

// Jest lifts this call above the imports, so the factory has to require its module itself.
jest.mock('../../app/session/coreClient', () => require('../../testing/steeredCalls').coreClient);

test('the price is that of the number on the screen, with one request at a time', async () => {
  await startCalls();
  const answers: PromiseWithResolvers<{ currency: string; prices: number[] }>[] = [];
  service.prices.mockImplementation(() => {
    answers.push(Promise.withResolvers());
    return answers.at(-1)!.promise;
  });
  const screen = new DialPadScreenModel({} as ScreenNavigation);
  const type = async (text: string) => {
    for (const character of text) {
      screen.onKeypadAddPress(character);
    }
    await settle();
  };
  const answer = async (...prices: number[]) => {
    answers.at(-1)!.resolve({ currency: 'USD', prices });
    await settle();
    return screen.price;
  };

  await type('12');
  expect(answers).toHaveLength(0);
  await type('3');
  // Typed while the request for 123 is still open, so no request starts yet. Its answer is then
  // dropped, the price stays empty and 123456 is asked for.
  await type('456');
  expect(await answer(1)).toBe('');
  expect(service.prices.mock.calls).toEqual([[{ prefix: '123' }], [{ prefix: '123456' }]]);
  expect(await answer(1, 0.0125)).toBe('$0.0125/min');

  await type('7');
  answers.at(-1)!.reject(new Error('offline'));
  await settle();
  expect(screen.price).toBe('');

  // The fourth request is for 12345678. The number is emptied before the answer comes, so the
  // answer is dropped and no fifth request follows.
  await type('8');
  screen.onKeypadDeleteLongPress();
  expect(await answer(1)).toBe('');
  expect(answers).toHaveLength(4);
});
