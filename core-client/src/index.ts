export * from './contract/index.ts';
export { CoreClient } from './coreClient.ts';
export { registerTransport } from './transport.ts';
