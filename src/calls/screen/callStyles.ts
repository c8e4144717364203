/*
 * Derives the sizes of the action buttons from the window and builds the shared call styles with
 * them. This happens once, when the module loads, so a later change of the window's width leaves
 * the sizes as they are.
 */
import { Dimensions, StyleSheet } from 'react-native';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';

/**
 * The limit is the width of four full buttons: 4 * 88 = 352. A window of 320 gets buttons of 80,
 * and four of them fit exactly.
 */
const isNarrow = Dimensions.get('window').width < 352;

export const ACTION_BUTTON_WIDTH = isNarrow ? 80 : 88;
export const ACTION_BUTTON_HEIGHT = 88;
export const ACTION_BUTTON_PADDING_HORIZONTAL = isNarrow ? 0 : 8;

/**
 * Without "as const" the values would widen to string, which the style types reject. The rows add
 * only their width: three buttons of 88 get 312, which leaves 48 to spread evenly around them.
 */
const actionsRow = {
  flexDirection: 'row',
  alignSelf: 'center',
  justifyContent: 'space-evenly',
  marginVertical: 8,
} as const;

/** The looks that the call screen, the list of active calls and the bar above the other screens share. */
export const callStyles = StyleSheet.create({
  callTopBarPlace: { backgroundColor: Palette.Accent },
  callTopBarContainer: { minHeight: 28, justifyContent: 'center', paddingHorizontal: 16 },
  callTopBarContainerAllCallsOnHold: { backgroundColor: Palette.Orange },
  callTopBarContainerPoorConnection: { backgroundColor: Palette.Orange },
  callTopBarText: { ...Typography.Small3, fontSize: 13, color: Palette.White, textAlign: 'center' },

  callActionsRow2And3: { ...actionsRow, width: 3 * ACTION_BUTTON_WIDTH + 48 },
  callActionsRow4: { ...actionsRow, width: 4 * ACTION_BUTTON_WIDTH },

  turnedOnIcon: { tintColor: Palette.Accent },
  textIconText: { color: Palette.DarkGrey },
  textIconImage: { tintColor: Palette.DarkBlue },
  textIconTextActive: { color: Palette.AlertRed },
  textIconImageActive: { tintColor: Palette.AlertRed },
  endCallIconButton: { backgroundColor: Palette.AlertRed },
  endCallIcon: { tintColor: Palette.White },
  answerCallIcon: { tintColor: Palette.Accent },
  sendToVoicemailIcon: { width: 32, height: 32, tintColor: Palette.AlertRed },

  /** Above and below what an unanswered call shows. It gives way where the window is low. */
  margin: { flexBasis: 48, flexShrink: 1 },
  name: { ...Typography.Heading1, textAlign: 'center', marginBottom: 8 },
  status: { ...Typography.Regular2, color: Palette.DarkGrey, textAlign: 'center' },
});
