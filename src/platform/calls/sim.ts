import { getIsoCountryCodeAsync } from 'expo-cellular';
import { Linking } from 'react-native';
import { kalvoraNative } from '../../../modules/kalvora-native';

/** The phone's SIM card. Countries have two letters, in either case. */
export interface Sim {
  /** The country of the current mobile network: empty without a network, undefined on iOS. */
  getCurrentCountry(): Promise<string | undefined>;
  /** Undefined without a SIM card, and on iOS. */
  getHomeCountry(): Promise<string | undefined>;
  /** On Android it calls at once, and needs the permission CALL_PHONE; elsewhere the user has to confirm. */
  makeDirectCall(number: string): Promise<void>;
}

export const sim: Sim = {
  getCurrentCountry: async () =>
    kalvoraNative ? ((await kalvoraNative.getNetworkCountry()) ?? '') : undefined,
  // iOS has no such function.
  getHomeCountry: async () => (kalvoraNative && (await getIsoCountryCodeAsync())) || undefined,
  makeDirectCall: async (number) =>
    kalvoraNative ? kalvoraNative.makeDirectCall(number) : void (await Linking.openURL(`tel:${number}`)),
};
