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
  };
};
