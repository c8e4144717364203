/*
 * Supplies the texts of the label list, the label editor and the label colours as react-intl
 * descriptors: an id under which a translation is looked up, and an English text for when there is
 * none. The colour names are picked by a computed key: '#637aff' maps to 'DarkBlue' in
 * `labelColors`, which makes the key `colorDarkBlue` and so the text 'Dark Blue'. A colour's key
 * must therefore be renamed in both places together.
 */
import { defineMessages } from 'react-intl';

/**
 * The id ties a text to its translations: under a changed id the English default shows until the
 * translations use the new one, too.
 */
export const labelsMessages = defineMessages({
  title: { id: 'csg.labels.title', defaultMessage: 'Labels' },
  tabNameTeam: { id: 'csg.labels.tabNameTeam', defaultMessage: 'Team' },
  tabNamePrivate: { id: 'csg.labels.tabNamePrivate', defaultMessage: 'Private' },
  noLabels: { id: 'csg.labels.noLabels', defaultMessage: 'No labels have been created yet' },
  showHidden: { id: 'csg.labels.showHidden', defaultMessage: 'Show hidden' },
});

/**
 * Ids must stay unique across the groups, and the colours further down share the prefix
 * `csg.labels.edit` with these. Hiding and showing have a button text each, but one error text for
 * both.
 */
export const labelEditMessages = defineMessages({
  titleNew: { id: 'csg.labels.edit.titleNew', defaultMessage: 'Add new label' },
  titleEdit: { id: 'csg.labels.edit.titleEdit', defaultMessage: 'Edit label' },
  saveButton: { id: 'csg.labels.edit.saveButton', defaultMessage: 'Done' },
  labelName: { id: 'csg.labels.edit.labelName', defaultMessage: 'Name' },
  hideLabelButton: { id: 'csg.labels.edit.hideLabelButton', defaultMessage: 'Hide label' },
  showLabelButton: { id: 'csg.labels.edit.showLabelButton', defaultMessage: 'Make label visible' },
  removeLabelButton: { id: 'csg.labels.edit.removeLabelButton', defaultMessage: 'Remove label' },
  removeLabelConfirm: {
    id: 'csg.labels.edit.removeLabelConfirm',
    defaultMessage: 'Are you sure you want to delete all of the labels instances?',
  },
  removeLabelConfirmButton: { id: 'csg.labels.edit.removeLabelConfirmButton', defaultMessage: 'Delete' },
  errorSave: {
    id: 'csg.labels.edit.errorSave',
    defaultMessage: 'There was an error during saving label. Please try again.',
  },
  errorDelete: {
    id: 'csg.labels.edit.errorDelete',
    defaultMessage: 'There was an error during deleting label. Please try again.',
  },
  errorChangeVisibility: {
    id: 'csg.labels.edit.errorChangeVisibility',
    defaultMessage: 'There was an error during hiding/showing label. Please try again.',
  },
});

/** Keyed by "color" and the colour's name in `labelColors`. */
export const colorMessages = defineMessages({
  colorBlue: { id: 'csg.labels.edit.colorBlue', defaultMessage: 'Blue' },
  colorYellow: { id: 'csg.labels.edit.colorYellow', defaultMessage: 'Yellow' },
  colorOrange: { id: 'csg.labels.edit.colorOrange', defaultMessage: 'Orange' },
  colorTeal: { id: 'csg.labels.edit.colorTeal', defaultMessage: 'Teal' },
  colorPurple: { id: 'csg.labels.edit.colorPurple', defaultMessage: 'Purple' },
  colorGreen: { id: 'csg.labels.edit.colorGreen', defaultMessage: 'Green' },
  colorPink: { id: 'csg.labels.edit.colorPink', defaultMessage: 'Pink' },
  colorGrey: { id: 'csg.labels.edit.colorGrey', defaultMessage: 'Grey' },
  colorDarkBlue: { id: 'csg.labels.edit.colorDarkBlue', defaultMessage: 'Dark Blue' },
  colorBrown: { id: 'csg.labels.edit.colorBrown', defaultMessage: 'Brown' },
});
