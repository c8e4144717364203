/*
 * Serves small HTML pages for choosing a new password and for signing in to the web app by link.
 * One function writes them all with the same headers. A refusal by an operation becomes a page
 * with its message and status, while other errors go on to the HTTP listener.
 */
import { replacePassword } from '../operations/auth/passwordReset.ts';
import { useLink } from '../operations/auth/singleSignOn.ts';
import { Refusal } from '../refusal.ts';
import { formOf } from './body.ts';
import type { Call, Route } from './route.ts';

/**
 * Turns `<` into `&#60;`, for example, which browsers show as text and don't read as markup.
 */
const escaped = (text: string) => text.replace(/[&<>"']/g, (character) => `&#${character.charCodeAt(0)};`);

/**
 * The title is escaped here, but `content` is inserted as HTML, so callers must escape any text in
 * it, as `paragraph` does.
 */
function sendPage({ response }: Call, title: string, content: string, status = 200): void {
  response.writeHead(status, {
    'Content-Type': 'text/html; charset=utf-8',
    'Content-Security-Policy': "default-src 'none'; style-src 'unsafe-inline'; form-action 'self'",
    // With a stricter policy the browser would hide from the service that a form is its own.
    'Referrer-Policy': 'same-origin',
    'Cache-Control': 'no-store',
  });
  response.end(`<!doctype html><html lang="en"><meta charset="utf-8">
<meta name="viewport" content="width=device-width"><title>${escaped(title)}</title>
<style>body{font:1.1rem system-ui,sans-serif;max-width:26rem;margin:4rem auto;padding:0 1rem}
input,button{font:inherit;display:block;width:100%;box-sizing:border-box;margin:.5rem 0 1rem;padding:.6rem}</style>
<h1>${escaped(title)}</h1>${content}</html>`);
}

const paragraph = (text: string) => `<p>${escaped(text)}</p>`;

/**
 * Without an `action` the form is sent to the address it was loaded from, and so reaches the POST
 * route with the same link.
 */
const passwordForm = `<form method="post" enctype="multipart/form-data">
<label>New password <input name="password" type="password" minlength="6" maxlength="32" required autofocus
autocomplete="new-password"></label><button>Save</button></form>`;

/** The pages to which links in e-mails lead, and replacements for pages of the web app. */
export const pages: Route[] = [
  {
    method: 'GET',
    path: /^\/reset-password\/([^/]+)$/,
    answer: (call) => sendPage(call, 'Choose a new password', passwordForm),
  },
  {
    method: 'POST',
    path: /^\/reset-password\/([^/]+)$/,
    async answer(call) {
      // Read outside the `try`, so a body that is no form is answered with JSON by the HTTP
      // listener, not with a page.
      const password = (await formOf(call.request)).get('password');
      try {
        call.service.act(() => replacePassword(call.service.site, String(password), call.parts[0]!));
        sendPage(call, 'Your password is saved', paragraph('You can now sign in with it in the app.'));
      } catch (error) {
        if (!(error instanceof Refusal)) {
          throw error;
        }
        // The form is shown again below the reason, for another attempt.
        sendPage(call, 'Choose a new password', paragraph(error.message) + passwordForm, error.code);
      }
    },
  },
  {
    method: 'GET',
    path: /^\/sso-mobile\/([^/]+)$/,
    answer(call) {
      try {
        // The path is encoded for the redirect, since the next route takes a single segment: `a/b`
        // becomes `a%2Fb`, and is decoded again before that page shows it.
        const { path } = call.service.act(() => useLink(call.service.site, call.parts[0]!));
        // Redirected, since the link works only once, but the page can be reloaded.
        call.response.writeHead(303, { Location: `/web-app/${encodeURIComponent(path)}` }).end();
      } catch (error) {
        if (!(error instanceof Refusal)) {
          throw error;
        }
        sendPage(call, 'Web app', paragraph(error.message), error.code);
      }
    },
  },
  {
    method: 'GET',
    path: /^\/web-app\/([^/]+)$/,
    answer: (call) =>
      sendPage(
        call,
        'Web app',
        paragraph(`You are signed in. The page ${call.parts[0]} belongs to the web app.`),
      ),
  },
];
