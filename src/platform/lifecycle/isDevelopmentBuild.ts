/** Only in development builds made-up people and accounts replace what a browser lacks. */
export const isDevelopmentBuild = process.env.EXPO_PUBLIC_IS_DEV === 'true';
