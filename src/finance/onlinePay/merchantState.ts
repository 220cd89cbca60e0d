import type { TextKey } from '../../core/texts/i18n';
import { FlagCode } from './FlagCode';

interface MerchantState {
  tag: TextKey;
  tone: 'good' | 'waiting' | 'bad';
  /** What there is to do, and where. */
  action?: { title: TextKey; route: string };
}

const STATES: Record<FlagCode, MerchantState> = {
  [FlagCode.Invalid]: {
    tag: 'merchantInvalid',
    tone: 'bad',
    action: { title: 'renewDocuments', route: 'EPaymentStepsScreen' },
  },
  [FlagCode.Auditing]: { tag: 'checking', tone: 'waiting' },
  [FlagCode.Failed]: {
    tag: 'checkFail',
    tone: 'bad',
    action: { title: 'correctDocuments', route: 'EPaymentStepsScreen' },
  },
  [FlagCode.Passed]: {
    tag: 'checkPass',
    tone: 'good',
    action: { title: 'shopsOfMerchant', route: 'MerchantShopScreen' },
  },
  [FlagCode.NotGranted]: {
    tag: 'merchantNotGranted',
    tone: 'waiting',
    action: { title: 'goToGrant', route: 'EPaymentApplyScreen' },
  },
  [FlagCode.NotSigned]: {
    tag: 'merchantNotSigned',
    tone: 'waiting',
    action: { title: 'goToSign', route: 'EPaymentApplyScreen' },
  },
};

/** What a merchant's state looks like, and what can be done about it. The server may know further ones. */
export const merchantState = (state: FlagCode): MerchantState =>
  STATES[state] ?? { tag: 'unknownState', tone: 'waiting' };
