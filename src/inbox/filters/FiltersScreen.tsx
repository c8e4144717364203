/*
 * Draws the form in which the user picks filters for an inbox. It shows a draft held by the screen
 * model: each row reads its checkmark from the draft and changes it on a press, and as an observer
 * the form redraws by itself. The inbox is touched only by the button in the footer, so leaving
 * with the close button applies nothing.
 */
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { useIntl } from 'react-intl';
import { StyleSheet, Text, View } from 'react-native';
import { useScreenModel } from '../../app/ScreenModel';
import { ScreenHeader } from '../../shell/navigation/ScreenHeader';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { Button } from '../../ui/buttons/Button';
import { HeaderButton } from '../../ui/headers/HeaderButton';
import { HeaderTextButton } from '../../ui/headers/HeaderTextButton';
import { ProgressView } from '../../ui/images/ProgressView';
import { ListRow } from '../../ui/rows/ListRow';
import { FormScrollContainer } from '../../ui/screens/FormScrollContainer';
import { ScreenContainer } from '../../ui/screens/ScreenContainer';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';
import { FiltersScreenModel } from './FiltersScreenModel';
import { filtersMessages, messageChannels } from './texts';

/**
 * The order here is the order of the rows, and a channel missing here cannot be chosen on this
 * screen. `as const` keeps the literal types, which lets each entry serve as a key of
 * messageChannels and as an argument of toggleSelectedChannel.
 */
const CHANNELS = ['chat', 'voice', 'sms', 'email', 'fb', 'twitter'] as const;

/**
 * Needs the navigation of the screen, as the model reads from its params which inbox the filters
 * are for.
 */
export const FiltersScreen = observer(({ navigation }: ScreenProps) => {
  const screen = useScreenModel(() => new FiltersScreenModel(navigation));
  const { formatMessage } = useIntl();
  // The draft of the model, not the filters of the inbox. Clearing it also changes only the form
  // until the results are asked for.
  const { filters } = screen;

  // Open and closed are two views of one flag, so exactly one of them is checked, and pressing the
  // checked one changes nothing. That section is offered only for the user's own inbox. Channels
  // and groups are independent toggles, with none selected meaning no restriction. The groups show
  // a progress view until they are loaded, since an empty list would look as if the user had none.
  return (
    <>
      <ScreenHeader
        isTitleCentred
        title={formatMessage(filtersMessages.title)}
        left={<HeaderButton icon="close" onPress={screen.goBack} />}
        right={
          <HeaderTextButton title={formatMessage(filtersMessages.clear)} onPress={screen.clearFilters} />
        }
      />
      <FormScrollContainer
        hasNavigationHeader
        footer={
          <ScreenContainer forceInset={{ bottom: 'always', top: 'never' }} style={styles.footer}>
            <Button
              componentStyle="success"
              title={formatMessage(filtersMessages.showResults)}
              onPress={screen.showResultsButtonPress}
            />
          </ScreenContainer>
        }
      >
        {screen.isUserInbox && (
          <Section title={formatMessage(filtersMessages.state)}>
            <ListRow
              text={formatMessage(filtersMessages.stateOpen)}
              selectable="check"
              checked={!filters.closed}
              onPress={() => filters.removeClosedFilter()}
            />
            <ListRow
              text={formatMessage(filtersMessages.stateClosed)}
              selectable="check"
              checked={filters.closed}
              onPress={() => filters.applyClosedFilter()}
            />
          </Section>
        )}
        <Section title={formatMessage(filtersMessages.channels)}>
          {CHANNELS.map((channel) => (
            <ListRow
              key={channel}
              text={formatMessage(messageChannels[channel])}
              selectable="many"
              checked={filters.isChannelSelected(channel)}
              onPress={() => screen.toggleSelectedChannel(channel)}
            />
          ))}
        </Section>
        <Section title={formatMessage(filtersMessages.csgs)}>
          {screen.areCsgsLoaded ? (
            screen.csgs.map(({ csgId, name }) => (
              <ListRow
                key={csgId}
                text={name}
                selectable="many"
                checked={filters.isCsgSelected(csgId)}
                onPress={() => screen.toggleSelectedCsg(csgId)}
              />
            ))
          ) : (
            <ProgressView style={styles.progress} />
          )}
        </Section>
      </FormScrollContainer>
    </>
  );
});

/**
 * A titled group of rows. The title has the role of a header, so screen readers can announce it as
 * such and move between the sections.
 */
function Section({ title, children }: { title: string; children: ReactNode }) {
  return (
    <View style={styles.section}>
      <Text accessibilityRole="header" style={styles.heading}>
        {title}
      </Text>
      {children}
    </View>
  );
}

/**
 * Sections are padded on the left only, so their rows reach the right edge of the screen. The
 * border sets the footer apart from the rows that scroll above it.
 */
const styles = StyleSheet.create({
  section: { paddingLeft: 16, paddingBottom: 24 },
  heading: { ...Typography.Small3, color: Palette.DarkGrey, paddingVertical: 8 },
  progress: { margin: 16 },
  footer: { borderTopWidth: 1, borderTopColor: Palette.MidGrey, backgroundColor: Palette.White, padding: 16 },
});
