import type { Id, OrOther } from './values.ts';

export type RingTarget =
  'myphones' | 'allphones' | 'sipphones' | 'phone' | 'voicemail' | 'user' | 'phnum' | 'voiceapp' | 'sip' | '';

/** Kept and given back as sent; all four actions are always there. */
export interface CallSettings {
  incoming: {
    first_action: {
      /** Or a number. */
      show: OrOther<'caller' | 'called' | 'none'>;
      action: 'ring' | 'forward';
      /** Seconds, "3" to "30". */
      ring_time: string;
      to: RingTarget;
      /** A phone's, member's or voice app's id, a number, a SIP address or "". */
      id: string;
    };
    second_action: { action: 'ring' | 'forward' | 'disconnect'; to: RingTarget; id: string };
    standard_action: {
      action: 'ring' | 'forward';
      ring_time: string;
      to: RingTarget | 'all_internet' | 'internet_internet';
    };
  };
  outgoing: {
    /** Or a number. */
    show: OrOther<'auto' | 'none'>;
    callthru_pin: string;
  };
}

export interface VirtualNumber {
  phnum: string;
  /** As it is shown. */
  phone_number: string;
  /** 3 letters. */
  country: string;
  city_name: string;
  cli_support: OrOther<'yes'>;
  sms_enabled: boolean;
  branded: boolean;
  connect_to: string | { app_type: string; app_id: Id };
  account_id?: Id;
  country_code?: string;
  area_code?: string;
  city?: string;
  connect_to_type?: string;
  show?: string;
  plan_details?: {
    current_renew_mode: string;
    next_renew_mode: string;
    activation_date: string;
    next_fee_date: string;
    deactivate_date: string;
  };
  recurring_fee?: string;
  per_min_fee?: string;
  currency?: string;
  vat_amount?: string;
  restrictions?: string;
  restrictions_list?: string[];
  sms_settings?: { delivery_methods: { dest_type: string; dest_id: string }[] };
  fax_settings?: { delivery_methods: { dest_type: string; dest_id: string }[] };
  fax_enabled?: boolean;
  call_recording_settings?: { record_calls: string };
  rule_set_id?: Id;
  freeplan?: boolean;
  freetest?: boolean;
  free_test_expiry_date?: string;
}

export interface VirtualNumbersService {
  /** Any text when there are none. */
  getVirtualNumbers(query: { mode: 'user'; id: Id } | { mode: 'account' }): Promise<VirtualNumber[] | string>;
}

export interface Greeting {
  name: string;
  /** The sound file. */
  message_url: string;
  /** Destination of the call that records it. */
  record_path: string;
  play_path?: string;
  file_name?: string;
  type?: string;
  record_id?: Id;
  account_id?: Id;
  size?: number;
  audio_length?: number;
  exists?: boolean;
  prompt_id?: Id;
  create_date?: string;
}

export interface VoiceAppService {
  getVoiceApps(): Promise<{ app_id: Id; name: string }[]>;
  getUserGreetingVoicemail(): Promise<Greeting>;
}
