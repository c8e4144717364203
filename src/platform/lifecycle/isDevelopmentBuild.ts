/** Made-up people and accounts stand in for what a browser lacks, but never in front of customers. */
export const isDevelopmentBuild = process.env.EXPO_PUBLIC_IS_DEV === 'true';
