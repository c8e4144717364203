/*
 * Renders the sheet of ways into a group's call and connects it to a model that does the work. The
 * model is created once and is handed the current props on every rendering. Opening the sheet
 * makes the model ask whether a conference is running, and its observable state then decides which
 * options appear. A tap goes to the model, whose guard can put the question about another active
 * call in place of the sheet.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { useIntl } from 'react-intl';
import { StyleSheet } from 'react-native';
import { IconButton } from '../../ui/buttons/IconButton';
import { BottomSheetOption } from '../../ui/dialogs/BottomSheetOption';
import { ModalDialog } from '../../ui/dialogs/ModalDialog';
import { CountryFlag } from '../../ui/flags/CountryFlag';
import { icon_info } from '../../ui/images/icons';
import { Palette } from '../../ui/tokens/Palette';
import { groupJoinInfoMessages } from '../joinInfo/texts';
import { ActiveCallDialog } from './ActiveCallDialog';
import { CallIcon } from './CallIcon';
import { GroupCallOptionsModel, type GroupCallOptionsProps } from './GroupCallOptionsModel';
import { groupCallOptionsMessages } from './texts';

/** The sheet from which a group's call is begun or joined. It stays mounted and is shown by `visible`. */
export const GroupCallOptionsDialog = observer((props: GroupCallOptionsProps) => {
  const { formatMessage } = useIntl();
  // The initializer function runs on the first rendering only, so the guard and the loaded state
  // survive later ones.
  const [options] = useState(() => new GroupCallOptionsModel(props));
  // Handlers read the props when they run. Without this assignment they would go on using the
  // conversation and callbacks of the first rendering.
  options.props = props;
  const { visible = false } = props;
  // The sheet stays mounted, so mounting can't trigger the load. It runs each time `visible` turns
  // true, as a conference may have begun or ended since the last opening.
  useEffect(() => {
    if (visible) {
      options.loadOngoingConferenceMembers();
    }
  }, [visible, options]);
  // The effect returns `reset` itself as its cleanup, so it runs on unmounting and not now. React
  // calls it without a receiver, so it must work detached from the guard.
  useEffect(() => options.guard.reset, [options]);

  const { detailsVisible, guard } = options;
  const { optionCallEveryone, optionCallMyMobile, optionJoin, title } = groupCallOptionsMessages;
  // The sheet gives way while the guard's question is up, so the two are not shown together. Join
  // is offered in either state of the conference, calling everyone only while none is known to
  // run, and calling one's phone only to users who aren't guests. A guest who opens the sheet
  // during a conference thus sees Join alone. With details visible, the same sheet lists the
  // user's numbers instead.
  return (
    <>
      <ModalDialog
        bottomSheet
        name="new-group-call-options"
        visible={visible && !guard.differentCallDialogVisible}
        title={formatMessage(detailsVisible ? optionCallMyMobile : title)}
        bottomSheetTitleButton={
          <IconButton
            src={icon_info}
            onPress={props.onJoinInfoPress}
            accessibilityLabel={formatMessage(groupJoinInfoMessages.title)}
            imageStyle={styles.info}
          />
        }
        progress={options.loading}
        bottomSheetOptions={
          detailsVisible
            ? options.userPhones.map(({ country, id, number }) => (
                <BottomSheetOption
                  key={id}
                  text={number}
                  image={<CountryFlag country={country} />}
                  onPress={() => options.onCallMyPhoneCall(number)}
                />
              ))
            : [
                <BottomSheetOption
                  key="join-call"
                  text={formatMessage(optionJoin)}
                  image={<CallIcon color={Palette.Madang} />}
                  onPress={options.onJoinCall}
                />,
                ...(options.conferenceInProgress
                  ? []
                  : [
                      <BottomSheetOption
                        key="call-everyone"
                        text={formatMessage(optionCallEveryone)}
                        image={<CallIcon color={Palette.Pink} />}
                        onPress={options.onCallEveryone}
                      />,
                    ]),
                ...(options.canCallPhones
                  ? [
                      <BottomSheetOption
                        expandable
                        key="group-call-options-details"
                        text={formatMessage(optionCallMyMobile)}
                        image={<CallIcon />}
                        onPress={options.showDetails}
                      />,
                    ]
                  : []),
              ]
        }
        onClose={options.closeDialog}
      />
      <ActiveCallDialog guard={guard} onClose={options.closeDialog} />
    </>
  );
});

const styles = StyleSheet.create({ info: { width: 24, height: 24, tintColor: Palette.VeryLightGrey } });
