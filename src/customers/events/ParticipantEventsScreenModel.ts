import { CustomerScreenModel } from '../CustomerScreenModel';

/** A customer's recent events, such as visited pages. */
export class ParticipantEventsScreenModel extends CustomerScreenModel {
  protected override load(): void {
    this.loadUntilDone(() => this.customer.getEvents());
  }
}
