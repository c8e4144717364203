import { notes } from '../sound/tunes.ts';

/** The company's voice menus with their texts. */
export const voiceApps = [
  { app_id: 'opening-hours', name: 'Opening hours', says: notes.openingHours },
  { app_id: 'orders-menu', name: 'Orders menu', says: notes.ordersMenu },
  { app_id: 'holidays', name: 'Closed for the holidays', says: notes.holidays },
];
