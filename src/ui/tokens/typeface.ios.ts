/** The three weights of the app's typeface, which every iPhone has. */
export const FACES = {
  Regular: 'AvenirNext-Regular',
  Medium: 'AvenirNext-Medium',
  DemiBold: 'AvenirNext-DemiBold',
};

export function useTypeface(language: string | undefined): boolean {
  return language !== undefined;
}
