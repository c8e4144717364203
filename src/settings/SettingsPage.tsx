import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import type { ScreenNavigation } from '../shell/navigation/ScreenNavigation';
import { HeaderButton } from '../ui/headers/HeaderButton';
import { ScreenTitle } from '../ui/headers/ScreenTitle';
import { ProgressView } from '../ui/images/ProgressView';
import { CaptionContext } from '../ui/rows/ListRow';
import { FormScrollContainer } from '../ui/screens/FormScrollContainer';
import { Palette } from '../ui/tokens/Palette';
import { PAGE_MARGIN } from '../ui/tokens/sizes';
import { Typography } from '../ui/tokens/Typography';

interface SettingsPageProps {
  navigation: ScreenNavigation;
  title: string;
  subtitle?: string;
  /** What the page shows is on its way. */
  loading?: boolean;
  /** Stands at the right of the back button. */
  headerRight?: ReactNode;
  validationLayout?: ReactNode;
  children?: ReactNode;
}

/** The frame of every settings screen: the way back, the title, and what can be set. */
export function SettingsPage({
  navigation,
  title,
  subtitle,
  loading = false,
  headerRight,
  validationLayout,
  children,
}: SettingsPageProps) {
  return (
    <FormScrollContainer
      header={
        <>
          <HeaderButton onPress={() => navigation.goBack()} />
          {headerRight}
        </>
      }
      validationLayout={validationLayout}
    >
      <ScreenTitle title={title} subtitle={subtitle} />
      <View style={styles.content}>{loading ? <ProgressView style={styles.progress} /> : children}</View>
    </FormScrollContainer>
  );
}

/** Settings that belong together, under what they are about. */
export function SettingsSection({ caption, children }: { caption: string; children: ReactNode }) {
  return (
    // Browsers name the group, phones its rows.
    <View role="group" aria-label={caption} style={styles.section}>
      <Text style={styles.caption}>{caption}</Text>
      <CaptionContext value={caption}>{children}</CaptionContext>
    </View>
  );
}

const styles = StyleSheet.create({
  content: { paddingLeft: PAGE_MARGIN, paddingBottom: 24 },
  progress: { marginTop: 48 },
  section: { marginTop: 24 },
  caption: { ...Typography.Small3, color: Palette.DarkGrey, paddingRight: 16 },
});
