import { linkify } from './linkify';
import { addressToOpen, openGraphStore } from './openGraphStore';

const mockGetOGData = jest.fn();
jest.mock('../../app/session/coreClient', () => ({
  getCoreClient: async () => ({ OpenGraph: { getOGData: mockGetOGData } }),
}));

beforeEach(() => mockGetOGData.mockReset());

test('web and mail addresses are found by their top-level domains', () => {
  expect(linkify.pretest('nothing')).toBe(false);
  const links = linkify.match('see kalvora.academy, http://a.b/c?d or ann@kalvora.com, not kalvora.txt');
  expect(links?.map(({ url }) => url)).toEqual([
    'http://kalvora.academy',
    'http://a.b/c?d',
    'mailto:ann@kalvora.com',
  ]);
});

test('a page is asked once, also one that says nothing, and again after a failure', async () => {
  mockGetOGData.mockRejectedValueOnce(new Error('gone')).mockResolvedValueOnce({});
  await expect(openGraphStore.getData('http://a')).rejects.toThrow('gone');
  await Promise.all([openGraphStore.getData('http://a'), openGraphStore.getData('http://a')]);
  expect(await openGraphStore.getData('http://a')).toEqual({ url: 'http://a' });
  expect(mockGetOGData).toHaveBeenCalledTimes(2);
});

test.each([
  ['https://page', 'https://page'],
  ['javascript:alert(1)', undefined],
  ['tel:+4670', undefined],
  [undefined, undefined],
])('a page that calls itself %s opens %s', (own, opened) => {
  expect(addressToOpen({ url: 'http://link', 'og:url': own })).toBe(opened);
});
