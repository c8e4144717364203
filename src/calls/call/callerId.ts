interface CallerId {
  /** Undefined when the text has no name. */
  name?: string;
  avatarUrl?: string;
}

/** Who calls, as a call's caller-id text has it: `dn=<name>;;av=<picture address>;;`, or a plain name. */
export function readCallerId(text = ''): CallerId {
  const plain = /^".*"$/s.test(text) ? text.slice(1, -1) : text;
  if (!plain.startsWith('dn=')) {
    return { name: plain };
  }
  return { name: textAfter('dn=', plain), avatarUrl: textAfter('av=', plain) };
}

function textAfter(key: string, text: string): string | undefined {
  const place = text.indexOf(key);
  return place < 0
    ? undefined
    : text
        .slice(place + key.length)
        .split(';;', 1)[0]!
        .trim() || undefined;
}
