import { createCustomError, handleApiError } from '../app/errors/apiErrors';
import { getCoreClient } from '../app/session/coreClient';
import { StoreAwareModel } from '../app/stores/StoreAwareModel';

export class InviteStore extends StoreAwareModel {
  /** Invites people to the user's team. Shows why an invitation can't be sent, and fails when none could be. */
  async sendInvite(values: readonly string[], kind: 'email' | 'sms'): Promise<void> {
    const { InviteService } = await getCoreClient();
    const results = await InviteService.sendInvite({
      team_id: this.stores.accountStore.teamId!,
      invitee_list:
        kind === 'email'
          ? values.map((invitee_email) => ({ invitee_email }))
          : values.map((invitee_mobile) => ({ invitee_mobile })),
    });
    const failed = results.filter(({ status }) => status === 'failed');
    for (const { message } of failed) {
      handleApiError({ error: { message } });
    }
    if (failed.length === values.length) {
      throw createCustomError({});
    }
  }
}
