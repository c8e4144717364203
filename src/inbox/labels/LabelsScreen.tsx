/*
 * Puts the label types of the team and of the user in two tabs under a header with a close and,
 * where allowed, an add button. One model serves the header and both lists: a tab change is
 * reported to it, and from that it decides whether the add button shows and which kind of label
 * type a new one will be.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet } from 'react-native';
import { useScreenModel } from '../../app/ScreenModel';
import { ScreenHeader } from '../../shell/navigation/ScreenHeader';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { IconButton } from '../../ui/buttons/IconButton';
import { HeaderButton } from '../../ui/headers/HeaderButton';
import { icon_add } from '../../ui/images/icons';
import { TabbedView } from '../../ui/tabs/TabbedView';
import { Palette } from '../../ui/tokens/Palette';
import { LabelsScreenModel } from './LabelsScreenModel';
import { LabelTypeList } from './LabelTypeList';
import { labelEditMessages, labelsMessages } from './texts';

export const LabelsScreen = observer(({ navigation }: ScreenProps) => {
  // Shared by both lists, so the guard against double taps and the selected conversation or
  // message are the same in either tab.
  const labels = useScreenModel(() => new LabelsScreenModel(navigation));
  const { formatMessage } = useIntl();

  // Titles and views must keep this order, team first: the model takes index 1 for the private
  // tab. If they were swapped, a user who isn't an admin would get the add button on the team's
  // tab, and new types would be created with the wrong `isPrivate`.
  return (
    <>
      <ScreenHeader
        isTitleCentred
        title={formatMessage(labelsMessages.title)}
        left={<HeaderButton icon="close" onPress={labels.goBack} />}
        right={
          labels.showCreateButton && (
            <IconButton
              src={icon_add}
              onPress={labels.onNewLabelPress}
              accessibilityLabel={formatMessage(labelEditMessages.titleNew)}
              imageStyle={styles.add}
            />
          )
        }
      />
      <TabbedView
        titles={[formatMessage(labelsMessages.tabNameTeam), formatMessage(labelsMessages.tabNamePrivate)]}
        views={[
          <LabelTypeList key="team" screen={labels} />,
          <LabelTypeList key="private" screen={labels} isPrivate />,
        ]}
        navigation={navigation}
        onTabChange={labels.onTabChange}
      />
    </>
  );
});

const styles = StyleSheet.create({ add: { width: 24, height: 24, tintColor: Palette.DarkBlue } });
