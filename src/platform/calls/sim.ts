import { getIsoCountryCodeAsync } from 'expo-cellular';
import { Linking } from 'react-native';
import { kalvoraNative } from '../../../modules/kalvora-native';

/** The phone's mobile subscription. Countries have two letters, in either case. */
export interface Sim {
  /** Where the mobile network is: empty without one, undefined on iOS, which doesn't tell. */
  getCurrentCountry(): Promise<string | undefined>;
  /** Undefined without a subscription, and on iOS. */
  getHomeCountry(): Promise<string | undefined>;
  /** On Android calls at once, for which the user must have granted CALL_PHONE; elsewhere the user confirms it. */
  makeDirectCall(number: string): Promise<void>;
}

export const sim: Sim = {
  getCurrentCountry: async () =>
    kalvoraNative ? ((await kalvoraNative.getNetworkCountry()) ?? '') : undefined,
  // On iOS there is nothing to ask.
  getHomeCountry: async () => (kalvoraNative && (await getIsoCountryCodeAsync())) || undefined,
  makeDirectCall: async (number) =>
    kalvoraNative ? kalvoraNative.makeDirectCall(number) : void (await Linking.openURL(`tel:${number}`)),
};
