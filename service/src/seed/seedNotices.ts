/*
 * Gives each of the two developer accounts a conversation with the same notices from the service.
 * The table holds an age in hours, the texts and whatever differs from an ordinary notice;
 * `seedNotices` works out the times and fills in the rest. The table has to stay sorted from old
 * to new, because the first entry decides when the conversation begins.
 */
import type { Notice } from 'core-client';
import { chatHosts } from 'core-client/hosts';
import { userAddress } from '../messaging/addresses.ts';
import type { Site } from '../site.ts';
import { accountId } from './seedPeople.ts';
import type { Story } from './story.ts';

/**
 * Leaving out `isRead` means unread. That holds for the last two notices, and `unread` in
 * reading.ts also says 2 for these conversations, so the two places have to agree.
 */
type SeededNotice = [
  hoursAgo: number,
  subject: string,
  body: string,
  data: Partial<Notice['data']>,
  isRead?: boolean,
];

/** One of each kind that the app handles differently, the oldest first. */
const notices: SeededNotice[] = [
  [
    2100,
    'Welcome to Kalvora',
    'Here is how you get the most out of your first week.',
    {
      icon: 'smiley',
      long_description:
        '<p>Good to have you here!</p><ul><li>Write to your team</li><li>Answer your customers</li><li>Call anybody</li></ul>',
      cta_text: 'Got it',
    },
    true,
  ],
  [
    900,
    'Keep your test number',
    'Your free number ends in two weeks. Keep it to stay reachable.',
    { 'notif-type': 'KEEP_TEST_NUMBER', icon: 'phone', criticality: 'high' },
    true,
  ],
  [
    310,
    'Your invoice for last month is ready',
    'You find it in the account settings of the web app.',
    { icon: 'info', 'external-link': '/account-settings', cta_text: 'Show invoice' },
    true,
  ],
  [
    120,
    'Opening hours of Orders have changed',
    'Customers who write after six in the evening now hear that you will be back in the morning, and when exactly.',
    { icon: 'customer service' },
    true,
  ],
  [
    74,
    'Two new colleagues have joined the team',
    'Say hello!',
    {
      icon: 'people',
      'android-link': 'messages/people',
      'ios-link': 'messages/people',
      'on-click': 'open-link',
    },
    true,
  ],
  [
    20,
    'Tell others about Kalvora',
    'You get free credit. They get a bonus.',
    { 'notif-type': 'REFERRAL', icon: 'smiley' },
  ],
  [
    3,
    'Your credit is nearly used up',
    'Calls to phones end when nothing is left.',
    {
      icon: 'warning',
      criticality: 'critical',
      'external-link': '/account-settings',
      cta_text: 'Add credit',
    },
  ],
];

/** The service's notices for the two developer accounts. */
export function seedNotices(site: Site, story: Story): void {
  for (const name of ['admin', 'agent']) {
    const id = `notices-${name}`;
    // Hours become milliseconds before now, so 2100 is 87.5 days ago.
    const times = notices.map(([hoursAgo]) => site.now() - hoursAgo * 3_600_000);
    const members = [{ jid: userAddress(name), affiliation: 'member' as const }];
    // The only member is the user, and no creator is given. The beginning lies a second before the
    // oldest notice.
    story.begin(times[0]! - 1000, { id, account_id: accountId, kind: 'notices' }, members);
    // The order of the spread matters: an entry's `data` overrides the general type and the normal
    // criticality, while `subject` comes last and can't be overridden. `create_time` repeats the
    // time of the line as text.
    story.tell(
      id,
      notices.map(([, subject, body, data, isRead = false], index) => ({
        author: chatHosts.CONVERSATION_JID,
        body,
        at: times[index]!,
        metadata: { read: isRead },
        data: {
          'notif-type': 'GENERAL',
          'notif-category': 'general',
          criticality: 'normal',
          create_time: new Date(times[index]!).toISOString(),
          ...data,
          subject,
        } as object,
      })),
    );
  }
}
