import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { Call } from './Call';

/** Does one thing for the call that has made it. What others see of it is kept in the call's own fields. */
export abstract class CallPart extends StoreAwareModel {
  protected readonly call: Call;

  constructor(call: Call) {
    super();
    this.call = call;
  }
}
