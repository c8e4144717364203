import { CustomerScreenModel } from '../CustomerScreenModel';

/** What a customer has done lately. */
export class ParticipantEventsScreenModel extends CustomerScreenModel {
  protected override load(): void {
    this.loadUntilDone(() => this.customer.getEvents());
  }
}
