import { type TextKey, t } from '../../core/texts/i18n';
import { SENDER_IS_UNCLEAR } from './senderIsUnclear';

const SHORT_ADDRESS = '寄方地址不详细';
const SERVER_NAME = /^[a-z][a-z0-9]*Server\s*[:：]\s*/i;

type Say = (key: TextKey) => string;

/** Carriers, servers and devices each tell a failure in their own way. */
interface Told {
  message?: string;
  msg?: string;
  errMsg?: string;
  errorMsg?: string;
  error?: unknown;
  data?: { msg?: string; message?: string };
  errorCode?: number | string;
  code?: number | string;
  /** The bills that were ordered before it. */
  okBillIds?: number[];
}

const partsOf = (error: unknown) => (error ?? {}) as Told;

const firstText = (...texts: unknown[]) => texts.find((text) => text) ?? '';

/** What a user can read of an error: one line, neither a dumped object nor the name of a server. */
export function userErr(error: unknown, fallback = t('orderingFailed')): string {
  const { message, msg, errMsg, errorMsg, error: inner, data } = partsOf(error);
  const text =
    typeof error === 'string'
      ? error
      : firstText(message, msg, errMsg, errorMsg, inner, data?.msg, data?.message);
  const [line] = String(text).split('\n');
  const shown = line.trim();
  if (!shown || /^[{[]/.test(shown)) return fallback;
  return shown.replace(SERVER_NAME, '').trim() || fallback;
}

function messageOf(error: unknown): string {
  if (typeof error === 'string') return error || t('orderingFailed');
  const { message, msg, errMsg, errorMsg, data } = partsOf(error);
  return String(
    firstText(message, msg, errMsg, errorMsg, data?.msg, data?.message, t('orderingFailed')),
  );
}

/** The carrier can't find the shop by its address. Other servers say so only in their words. */
export const isSenderAddressDetailError = (error: unknown) =>
  Number(partsOf(error).errorCode ?? partsOf(error).code) === SENDER_IS_UNCLEAR ||
  messageOf(error).includes(SHORT_ADDRESS);

export const hasDetailedShopAddress = (shop?: { address?: string }) =>
  Boolean(shop?.address?.trim());

export const buildMissingShopAddressDialogConfig = (say: Say = t) => ({
  message: say('shopAddressRequiredForExpress'),
  confirmText: say('goToMaintain'),
  cancelText: say('cancel'),
});

export function buildSubmitErrorDialogConfig(error: unknown, say: Say = t) {
  const isSenderAddressDetail = isSenderAddressDetailError(error);
  return {
    message: messageOf(error),
    isSenderAddressDetail,
    ...(isSenderAddressDetail && {
      confirmText: say('modifyShopAddress'),
      cancelText: say('cancel'),
    }),
  };
}

/** Some bills were ordered and others not; nothing for any other error. */
export function buildPartialSubmitResultDialogConfig(result: unknown, say: Say = t) {
  const { okBillIds, message } = partsOf(result);
  if (!Array.isArray(okBillIds) || !okBillIds.length) return undefined;
  return { message: String(message ?? ''), okBillIds, confirmText: say('back') };
}

interface PartialResult {
  message: string;
  failedBillIds?: number[];
  printFailedMessage?: string;
}

export function buildPartialSubmitResultMessage(result: PartialResult) {
  const { message, failedBillIds = [], printFailedMessage } = result;
  if (!failedBillIds.length) return message;
  return [message, printFailedMessage].filter(Boolean).join('\n');
}
