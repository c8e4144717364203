/** The web build of the tests knows its service by this address, so both ports are fixed for one run. */
export const servicePort = Number(process.env.KALVORA_TEST_SERVICE_PORT ?? 8391);
export const sitePort = Number(process.env.KALVORA_TEST_SITE_PORT ?? 8392);
export const siteFolder = 'dist/web';
/** So many milliseconds every packet between app and service takes, each way. Phones have 50 to 300. */
export const latency = Number(process.env.KALVORA_TEST_LATENCY ?? 0);
