import type { AppRestart } from './appRestart';

const PROCESS_MARK = 'processMark';

export const appRestart: AppRestart = {
  restart: async () => window.location.reload(),
  // The session storage lives as long as the tab, whatever is reloaded in it.
  async getProcessMark() {
    const mark = sessionStorage.getItem(PROCESS_MARK) ?? String(Date.now());
    sessionStorage.setItem(PROCESS_MARK, mark);
    return mark;
  },
};
