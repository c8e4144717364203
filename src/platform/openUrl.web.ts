import { openAppLink } from './appLink.web';

/** Addresses come from messages, too, and a script among them would run with all that the app may do. */
const WEB_PAGES = ['http:', 'https:'];
const OTHER_APPS = ['mailto:', 'sms:', 'tel:'];

export async function openUrl(url: string): Promise<boolean> {
  if (openAppLink(url)) {
    return true;
  }
  const protocol = URL.parse(url)?.protocol ?? '';
  if (WEB_PAGES.includes(protocol)) {
    window.open(url, '_blank', 'noopener');
  } else if (OTHER_APPS.includes(protocol)) {
    window.location.assign(url);
  } else {
    return false;
  }
  return true;
}
