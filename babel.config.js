module.exports = (api) => {
  api.cache(true);
  return {
    presets: [
      [
        'babel-preset-expo',
        {
          decorators: { version: '2023-11' },
          // What the phone's engine gets anyway: so that tests run the same code, and the benchmark measures it.
          native: { unstable_transformProfile: 'hermes-stable' },
        },
      ],
    ],
    // Jest runs everything as CommonJS, where modules can't be loaded later in the way of Node and browsers.
    env: { test: { plugins: ['@babel/plugin-transform-dynamic-import'] } },
  };
};
