import { AppConfig } from '../../core/AppConfig';
import { TextUtl } from '../../core/texts/TextUtl';
import { codesInPicture } from '../../platform/codesInPicture';

type BillParams = Record<string, string>;

/** The texts of codes, as far as there are any. */
export const normalizeQrContents = (values: unknown): string[] =>
  Array.isArray(values)
    ? values.flatMap((value) => (typeof value === 'string' && value.trim()) || [])
    : [];

/** The supplier's bill behind a code, if the address is one of theirs. */
export function resolveScanStorageQrParams(
  content: unknown,
  parse: (text: string) => BillParams | undefined = TextUtl.getBillParamsByUrl,
  hosts: readonly string[] = AppConfig.billLinkHosts,
): BillParams | undefined {
  const text = typeof content === 'string' ? content.trim() : '';
  if (!text || !hosts.some((host) => text.includes(host))) return undefined;
  const params = parse(text);
  return params?.sn ? params : undefined;
}

/** A code on a photo says more than what can be read beside it. */
export async function supplierBillOnPhoto(path: string) {
  if (!AppConfig.billLinkHosts.length) return undefined;
  const codes = await codesInPicture(path, ['qr']).catch(() => []);
  return normalizeQrContents(codes)
    .map((code) => resolveScanStorageQrParams(code))
    .find(Boolean);
}
