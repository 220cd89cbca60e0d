import type { Json } from '../../core/Json';
import { type TextKey, t } from '../../core/texts/i18n';
import { SENDER_IS_UNCLEAR } from './senderIsUnclear';

const SHORT_ADDRESS = '寄方地址不详细';
const SERVER_NAME = /^[a-z][a-z0-9]*Server\s*[:：]\s*/i;

type Say = (key: TextKey) => string;

const firstText = (...texts: unknown[]) => texts.find((text) => text) ?? '';

/** What a user can read of an error: one line, neither a dumped object nor the name of a server. */
export function userErr(error: Json, fallback = t('orderingFailed')): string {
  const { message, msg, errMsg, errorMsg, error: inner, data } = error ?? {};
  const text =
    typeof error === 'string'
      ? error
      : firstText(message, msg, errMsg, errorMsg, inner, data?.msg, data?.message);
  const [line] = String(text).split('\n');
  const shown = line.trim();
  if (!shown || /^[{[]/.test(shown)) return fallback;
  return shown.replace(SERVER_NAME, '').trim() || fallback;
}

function messageOf(error: Json): string {
  if (typeof error === 'string') return error || t('orderingFailed');
  const { message, msg, errMsg, errorMsg, data } = error ?? {};
  return String(
    firstText(message, msg, errMsg, errorMsg, data?.msg, data?.message, t('orderingFailed')),
  );
}

/** The carrier can't find the shop by its address. Other servers say so only in their words. */
export const isSenderAddressDetailError = (error: Json) =>
  Number(error?.errorCode ?? error?.code) === SENDER_IS_UNCLEAR ||
  messageOf(error).includes(SHORT_ADDRESS);

export const hasDetailedShopAddress = (shop?: { address?: string }) =>
  Boolean(shop?.address?.trim());

export const buildMissingShopAddressDialogConfig = (say: Say = t) => ({
  message: say('shopAddressRequiredForExpress'),
  confirmText: say('goToMaintain'),
  cancelText: say('cancel'),
});

export function buildSubmitErrorDialogConfig(error: Json, say: Say = t) {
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
export function buildPartialSubmitResultDialogConfig(result: Json, say: Say = t) {
  const { okBillIds, message } = result ?? {};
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
