/** The three weights of the app's typeface, which is installed on every iPhone. */
export const FACES = {
  Regular: 'AvenirNext-Regular',
  Medium: 'AvenirNext-Medium',
  DemiBold: 'AvenirNext-DemiBold',
};

export function useTypeface(language: string | undefined): boolean {
  return language !== undefined;
}
