import { type ConfigPlugin, withMainActivity } from 'expo/config-plugins';

const IMPORT = 'import android.os.Bundle\n';
const CREATION = '    super.onCreate(null)\n  }\n';

/**
 * What has opened the app is read from the intent of Android's activity, which by itself keeps its first one for good:
 * links that come later would be lost when the system has taken the app down, and the first one followed again.
 */
const withMainActivityIntents: ConfigPlugin = (config) =>
  withMainActivity(config, (main) => {
    const { contents } = main.modResults;
    if (contents.includes('onNewIntent')) {
      return main;
    }
    if (!contents.includes(IMPORT) || !contents.includes(CREATION)) {
      throw new Error("Expo's MainActivity has changed: see withMainActivityIntents");
    }
    main.modResults.contents = contents.replace(IMPORT, `import android.content.Intent\n${IMPORT}`).replace(
      CREATION,
      `    val isFromRecentApps = intent.flags and Intent.FLAG_ACTIVITY_LAUNCHED_FROM_HISTORY != 0
    if (savedInstanceState != null || isFromRecentApps) {
      // The user comes back: what opened the app was followed then.
      intent = Intent(Intent.ACTION_MAIN)
    }
${CREATION}
  override fun onNewIntent(intent: Intent) {
    setIntent(intent)
    super.onNewIntent(intent)
  }
`,
    );
    return main;
  });

export default withMainActivityIntents;
