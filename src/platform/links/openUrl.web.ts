import { openAppLink } from './appLink.web';

/** Security: addresses also come from messages, and a script would run with the app's rights. */
const WEB_PAGES = ['http:', 'https:'];
const OTHER_APPS = ['mailto:', 'sms:', 'tel:'];

export async function openUrl(url: string | Promise<string>): Promise<boolean> {
  if (typeof url !== 'string') {
    return openAwaited(url);
  }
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

/** Opens an empty page at once, which gets its address later. */
async function openAwaited(url: Promise<string>): Promise<boolean> {
  const page = window.open('', '_blank');
  try {
    const address = await url;
    if (!page || !WEB_PAGES.includes(URL.parse(address)?.protocol ?? '')) {
      page?.close();
      return false;
    }
    page.opener = null;
    page.location.replace(address);
    return true;
  } catch (error) {
    page?.close();
    throw error;
  }
}
