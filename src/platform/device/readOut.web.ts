/** Long enough for the screen reader. Later it would be found at the end of the page. */
const KEPT_MS = 7000;

/** The browser announces what is added here, but not what comes together with it. */
const place = document.createElement('div');
place.setAttribute('aria-live', 'polite');
place.style.cssText = 'position:fixed;width:1px;height:1px;overflow:hidden;clip-path:inset(50%)';
document.body.append(place);

/** The text is a label, so that the page doesn't contain it twice. */
export function readOut(text: string): void {
  const line = document.createElement('div');
  line.setAttribute('role', 'img');
  line.setAttribute('aria-label', text);
  place.append(line);
  setTimeout(() => line.remove(), KEPT_MS);
}
