/**
 * Times are milliseconds since 1970 unless a column holds an archive id, which carries its time itself.
 * Columns named after a record hold its JSON text.
 */
export const schema = `
CREATE TABLE IF NOT EXISTS keys (name TEXT PRIMARY KEY, value TEXT NOT NULL);

CREATE TABLE IF NOT EXISTS accounts (
  id TEXT PRIMARY KEY,
  name TEXT NOT NULL,
  category TEXT,
  credit_balance REAL NOT NULL DEFAULT 0,
  currency TEXT NOT NULL DEFAULT 'EUR',
  priceplan TEXT NOT NULL DEFAULT 'regular',
  hidden_views TEXT NOT NULL DEFAULT '[]',
  sms_number TEXT NOT NULL,
  founded_at INTEGER NOT NULL DEFAULT 0
);

CREATE TABLE IF NOT EXISTS users (
  id TEXT PRIMARY KEY,
  account_id TEXT NOT NULL REFERENCES accounts (id),
  jid TEXT NOT NULL UNIQUE,
  email TEXT NOT NULL UNIQUE,
  password TEXT,
  failed_logins INTEGER NOT NULL DEFAULT 0,
  blocked_until INTEGER,
  first_name TEXT NOT NULL,
  last_name TEXT NOT NULL,
  title TEXT NOT NULL DEFAULT '',
  type TEXT NOT NULL DEFAULT 'regular',
  language TEXT NOT NULL DEFAULT 'eng',
  location TEXT NOT NULL DEFAULT '{}',
  max_conversations INTEGER NOT NULL DEFAULT 3,
  push_notifications INTEGER NOT NULL DEFAULT 1,
  call_settings TEXT,
  presence TEXT NOT NULL DEFAULT 'available',
  active_csgs TEXT NOT NULL DEFAULT '[]'
);
CREATE INDEX IF NOT EXISTS users_of_account ON users (account_id);

CREATE TABLE IF NOT EXISTS phones (
  id TEXT PRIMARY KEY,
  user_id TEXT NOT NULL REFERENCES users (id) ON DELETE CASCADE,
  number TEXT NOT NULL,
  name TEXT NOT NULL DEFAULT '',
  type TEXT NOT NULL DEFAULT 'regular',
  receive_calls TEXT NOT NULL DEFAULT 'yes',
  verified TEXT NOT NULL DEFAULT 'no',
  is_primary INTEGER NOT NULL DEFAULT 0,
  sip_details TEXT
);
CREATE INDEX IF NOT EXISTS phones_of_user ON phones (user_id);

/* Numbers that the company has bought; user_id: whose own it is. */
CREATE TABLE IF NOT EXISTS virtual_numbers (
  phnum TEXT PRIMARY KEY,
  account_id TEXT NOT NULL REFERENCES accounts (id),
  user_id TEXT REFERENCES users (id) ON DELETE CASCADE,
  record TEXT NOT NULL
);

CREATE TABLE IF NOT EXISTS social_accounts (
  provider TEXT NOT NULL,
  provider_user_id TEXT NOT NULL,
  user_id TEXT NOT NULL REFERENCES users (id) ON DELETE CASCADE,
  profile TEXT NOT NULL,
  PRIMARY KEY (provider, provider_user_id),
  UNIQUE (user_id, provider)
);

CREATE TABLE IF NOT EXISTS companies (
  id TEXT PRIMARY KEY,
  account_id TEXT NOT NULL REFERENCES accounts (id),
  company TEXT NOT NULL,
  address TEXT
);

CREATE TABLE IF NOT EXISTS customers (
  id TEXT PRIMARY KEY,
  account_id TEXT NOT NULL REFERENCES accounts (id),
  jid TEXT NOT NULL UNIQUE,
  company_id TEXT REFERENCES companies (id) ON DELETE SET NULL,
  first_name TEXT NOT NULL,
  last_name TEXT NOT NULL,
  title TEXT NOT NULL DEFAULT '',
  profile TEXT NOT NULL,
  address TEXT
);
CREATE INDEX IF NOT EXISTS customers_of_account ON customers (account_id);

CREATE TABLE IF NOT EXISTS customer_events (
  id TEXT PRIMARY KEY,
  customer_id TEXT NOT NULL REFERENCES customers (id) ON DELETE CASCADE,
  happened_at INTEGER NOT NULL,
  event TEXT NOT NULL
);
CREATE INDEX IF NOT EXISTS events_of_customer ON customer_events (customer_id);

/* Every normalised number and e-mail address by which a user or customer can be found. */
CREATE TABLE IF NOT EXISTS reachable_at (
  value TEXT NOT NULL,
  jid TEXT NOT NULL,
  account_id TEXT NOT NULL REFERENCES accounts (id),
  PRIMARY KEY (value, jid)
);
CREATE INDEX IF NOT EXISTS reachable_by_jid ON reachable_at (jid);

CREATE TABLE IF NOT EXISTS csgs (
  id TEXT PRIMARY KEY,
  account_id TEXT NOT NULL REFERENCES accounts (id),
  name TEXT NOT NULL,
  whole_team INTEGER NOT NULL DEFAULT 0
);
CREATE TABLE IF NOT EXISTS csg_members (
  csg_id TEXT NOT NULL REFERENCES csgs (id) ON DELETE CASCADE,
  user_id TEXT NOT NULL REFERENCES users (id) ON DELETE CASCADE,
  PRIMARY KEY (csg_id, user_id)
);

CREATE TABLE IF NOT EXISTS sessions (
  id TEXT PRIMARY KEY,
  jid TEXT NOT NULL,
  /* Access tokens issued before this are refused; in seconds, as in the tokens. */
  access_from REAL NOT NULL DEFAULT 0,
  expires_at INTEGER NOT NULL,
  revoked INTEGER NOT NULL DEFAULT 0
);
CREATE INDEX IF NOT EXISTS sessions_of_jid ON sessions (jid);

/* Whom the pushes to a device are for, while that session lasts. */
CREATE TABLE IF NOT EXISTS push_devices (
  id TEXT PRIMARY KEY,
  jid TEXT NOT NULL,
  session_id TEXT NOT NULL,
  token TEXT NOT NULL
);
CREATE INDEX IF NOT EXISTS push_devices_of_jid ON push_devices (jid);

/* PINs and link tokens that are waiting to be used once; only their hashes are kept. */
CREATE TABLE IF NOT EXISTS secrets (
  id TEXT PRIMARY KEY,
  purpose TEXT NOT NULL,
  hash TEXT NOT NULL,
  payload TEXT NOT NULL,
  expires_at INTEGER NOT NULL,
  tries_left INTEGER NOT NULL
);

/* E-mails, text messages and pushes that a real service would hand to a carrier. */
CREATE TABLE IF NOT EXISTS letters (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  kind TEXT NOT NULL,
  recipient TEXT NOT NULL,
  body TEXT NOT NULL,
  sent_at INTEGER NOT NULL
);

/*
 * kind: "team" or "conversation"; recipient: number or e-mail address. invitee: the address of whom it belongs to;
 * guest_id: the customer as whom they can come in without an account; taken_at: the archive id at which an account
 * has taken over all that the guest had.
 */
CREATE TABLE IF NOT EXISTS invitations (
  id TEXT PRIMARY KEY,
  kind TEXT NOT NULL,
  account_id TEXT NOT NULL REFERENCES accounts (id),
  inviter TEXT NOT NULL,
  recipient TEXT NOT NULL,
  invitee TEXT,
  guest_id TEXT REFERENCES customers (id),
  conversation_id TEXT REFERENCES conversations (id),
  status TEXT NOT NULL,
  created_at INTEGER NOT NULL,
  taken_at TEXT
);

/* kind: "chat", "group", "thread", "note", "csg" or "notices". */
CREATE TABLE IF NOT EXISTS conversations (
  id TEXT PRIMARY KEY,
  account_id TEXT NOT NULL REFERENCES accounts (id),
  kind TEXT NOT NULL,
  name TEXT NOT NULL DEFAULT '',
  creator TEXT NOT NULL DEFAULT '',
  /* Both addresses of a one-to-one conversation, so that each pair has but one. */
  pair TEXT UNIQUE,
  parent_id TEXT REFERENCES conversations (id),
  parent_message_id TEXT,
  created TEXT NOT NULL,
  /* Archive id of the latest message or action; rises with every change and so serves as a cursor. */
  changed TEXT NOT NULL UNIQUE,
  labels TEXT NOT NULL DEFAULT ''
);
CREATE INDEX IF NOT EXISTS parts_of_conversation ON conversations (parent_id);

CREATE TABLE IF NOT EXISTS csg_conversations (
  id TEXT PRIMARY KEY REFERENCES conversations (id) ON DELETE CASCADE,
  csg_id TEXT NOT NULL REFERENCES csgs (id),
  customer TEXT NOT NULL,
  type TEXT NOT NULL,
  channel TEXT NOT NULL,
  assigned TEXT NOT NULL DEFAULT '',
  suggested TEXT NOT NULL DEFAULT '',
  suggested_until INTEGER,
  closed_at INTEGER
);
CREATE INDEX IF NOT EXISTS csg_conversations_of_customer ON csg_conversations (customer);

/* Sub-conversations have the members of their parent; a row here overrides that. */
CREATE TABLE IF NOT EXISTS members (
  conversation_id TEXT NOT NULL REFERENCES conversations (id) ON DELETE CASCADE,
  jid TEXT NOT NULL,
  affiliation TEXT NOT NULL,
  PRIMARY KEY (conversation_id, jid)
);
CREATE INDEX IF NOT EXISTS memberships ON members (jid);

/* What one person made of a conversation; no row = nothing yet. */
CREATE TABLE IF NOT EXISTS views (
  conversation_id TEXT NOT NULL REFERENCES conversations (id) ON DELETE CASCADE,
  jid TEXT NOT NULL,
  read_up_to TEXT NOT NULL DEFAULT '',
  push_notifications INTEGER,
  pinned INTEGER NOT NULL DEFAULT 0,
  closed_at INTEGER,
  merge_view_id TEXT,
  PRIMARY KEY (conversation_id, jid)
);
CREATE INDEX IF NOT EXISTS merge_views ON views (merge_view_id);

/* kind: "message", "action" or "marker"; marked_id: the message that a marker says is displayed. */
CREATE TABLE IF NOT EXISTS archive (
  id TEXT PRIMARY KEY,
  conversation_id TEXT NOT NULL REFERENCES conversations (id) ON DELETE CASCADE,
  kind TEXT NOT NULL,
  message_id TEXT NOT NULL,
  author TEXT NOT NULL,
  body TEXT NOT NULL DEFAULT '',
  message_references TEXT NOT NULL DEFAULT '[]',
  channel TEXT NOT NULL DEFAULT 'chat',
  labels TEXT NOT NULL DEFAULT '',
  data TEXT,
  metadata TEXT,
  action TEXT,
  marked_id TEXT,
  UNIQUE (conversation_id, message_id)
);
CREATE INDEX IF NOT EXISTS archive_of_conversation ON archive (conversation_id, id);

/* What people see of a message: its text, or in its place the names of its files. */
CREATE VIEW IF NOT EXISTS seen_texts AS
  SELECT number, iif(files IS NULL, body, '') AS body, coalesce(files, '') AS files FROM (
    SELECT rowid AS number, body, iif(message_references = '[]', NULL, (
      SELECT group_concat(value ->> 'uri' ->> 'name', ' ') FROM json_each(message_references)
      WHERE value ->> 'type' = 'file'
    )) AS files FROM archive WHERE kind = 'message'
  );
CREATE VIRTUAL TABLE IF NOT EXISTS archive_texts USING fts5 (
  body, files, content = '', contentless_delete = 1, tokenize = 'trigram remove_diacritics 1'
);
CREATE TRIGGER IF NOT EXISTS archive_text_comes AFTER INSERT ON archive BEGIN
  INSERT INTO archive_texts (rowid, body, files) SELECT * FROM seen_texts WHERE number = new.rowid;
END;
CREATE TRIGGER IF NOT EXISTS archive_text_changes AFTER UPDATE OF body, message_references ON archive BEGIN
  REPLACE INTO archive_texts (rowid, body, files) SELECT * FROM seen_texts WHERE number = new.rowid;
END;
CREATE TRIGGER IF NOT EXISTS archive_text_goes AFTER DELETE ON archive BEGIN
  DELETE FROM archive_texts WHERE rowid = old.rowid;
END;

/* A file without a conversation waits for the message that brings it into one. */
CREATE TABLE IF NOT EXISTS files (
  id TEXT PRIMARY KEY,
  owner TEXT NOT NULL,
  conversation_id TEXT REFERENCES conversations (id) ON DELETE CASCADE,
  name TEXT NOT NULL,
  media_type TEXT NOT NULL,
  size INTEGER NOT NULL,
  width INTEGER,
  height INTEGER,
  content BLOB NOT NULL
);

/* image_id: a picture of the service's own, in place of one on the web. */
CREATE TABLE IF NOT EXISTS link_previews (
  address TEXT PRIMARY KEY,
  data TEXT NOT NULL,
  image_id TEXT REFERENCES files (id),
  good_until INTEGER NOT NULL
);

CREATE TABLE IF NOT EXISTS avatars (
  owner_id TEXT PRIMARY KEY,
  media_type TEXT NOT NULL,
  content BLOB NOT NULL
);

/* The question's customer message is message_id; the note belongs to one customer-service conversation. */
CREATE TABLE IF NOT EXISTS proposed_answers (
  note_id TEXT NOT NULL REFERENCES conversations (id) ON DELETE CASCADE,
  question_id TEXT NOT NULL,
  message_id TEXT NOT NULL,
  body TEXT NOT NULL,
  source TEXT NOT NULL
);
CREATE INDEX IF NOT EXISTS answers_of_note ON proposed_answers (note_id);
CREATE TABLE IF NOT EXISTS answer_feedbacks (
  note_id TEXT NOT NULL REFERENCES conversations (id) ON DELETE CASCADE,
  feedback TEXT NOT NULL
);
CREATE INDEX IF NOT EXISTS feedbacks_of_note ON answer_feedbacks (note_id);

/* owner_type: "account", "user" or "plugin"; owner_id: the account's or the user's. */
CREATE TABLE IF NOT EXISTS label_types (
  id TEXT PRIMARY KEY,
  account_id TEXT NOT NULL REFERENCES accounts (id),
  owner_type TEXT NOT NULL,
  owner_id TEXT NOT NULL,
  category TEXT NOT NULL DEFAULT 'general',
  name TEXT NOT NULL,
  color TEXT NOT NULL,
  is_visible INTEGER NOT NULL DEFAULT 1,
  redirect_url TEXT
);
/* One use of a label type; the conversations and messages that carry it name its id. */
CREATE TABLE IF NOT EXISTS labels (
  id TEXT PRIMARY KEY,
  type_id TEXT NOT NULL REFERENCES label_types (id) ON DELETE CASCADE
);
CREATE INDEX IF NOT EXISTS labels_of_type ON labels (type_id);

/* The address books of a user's devices. What is the same in two of them is one contact, with one id. */
CREATE TABLE IF NOT EXISTS contacts (
  id TEXT NOT NULL,
  user_id TEXT NOT NULL REFERENCES users (id) ON DELETE CASCADE,
  device_id TEXT NOT NULL,
  mobile_contact_id TEXT NOT NULL,
  name TEXT NOT NULL,
  contact TEXT NOT NULL,
  PRIMARY KEY (user_id, device_id, mobile_contact_id),
  UNIQUE (id, device_id)
);
CREATE INDEX IF NOT EXISTS contacts_by_content ON contacts (user_id, contact);
CREATE TABLE IF NOT EXISTS contact_uploads (
  user_id TEXT NOT NULL REFERENCES users (id) ON DELETE CASCADE,
  device_id TEXT NOT NULL,
  batch_id TEXT NOT NULL,
  PRIMARY KEY (user_id, device_id, batch_id)
);

/* What a user has searched for or chosen of what was found; the same thing again takes the place of its former entry. */
CREATE TABLE IF NOT EXISTS recent_searches (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  user_id TEXT NOT NULL REFERENCES users (id) ON DELETE CASCADE,
  type TEXT NOT NULL,
  related_id TEXT NOT NULL,
  created_at INTEGER NOT NULL,
  UNIQUE (user_id, type, related_id) ON CONFLICT REPLACE
);

CREATE TABLE IF NOT EXISTS usage_events (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  event TEXT NOT NULL,
  received_at INTEGER NOT NULL
);
`;
