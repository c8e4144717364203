/** Long enough to be taken up; later nobody is to come across it at the end of the page. */
const KEPT_MS = 7000;

let place: HTMLElement | undefined;

/** The browser reads what is added to a live region, also a picture's name: so the text stands on no page twice. */
export function readOut(text: string): void {
  if (!place) {
    place = document.createElement('div');
    place.setAttribute('aria-live', 'polite');
    place.style.cssText = 'position:fixed;width:1px;height:1px;overflow:hidden;clip-path:inset(50%)';
    document.body.append(place);
  }
  const line = document.createElement('div');
  line.setAttribute('role', 'img');
  line.setAttribute('aria-label', text);
  place.append(line);
  setTimeout(() => line.remove(), KEPT_MS);
}
