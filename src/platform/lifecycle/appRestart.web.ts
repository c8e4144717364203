import type { AppRestart } from './appRestart';

const PROCESS_MARK = 'processMark';

export const appRestart: AppRestart = {
  restart: async () => window.location.reload(),
  // The session storage lasts as long as the tab, also when the page is reloaded.
  async getProcessMark() {
    const mark = sessionStorage.getItem(PROCESS_MARK) ?? String(Date.now());
    sessionStorage.setItem(PROCESS_MARK, mark);
    return mark;
  },
};
