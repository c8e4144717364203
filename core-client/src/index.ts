export * from './contract/index.ts';
export { CoreClient } from './core-client.ts';
export { registerTransport } from './transport.ts';
