import type { ShopTemplate } from '../Print3TemplateManager';
import { PrintApi } from '../PrintApi';

type Template = Partial<Pick<ShopTemplate, 'printerType' | 'printerTypeId' | 'templateName'>>;

/** What the shop's list of templates says of the printer. */
export const getCloudPrinterMiniProgramModel = (template?: Template) => template?.templateName;

/** What kind of printer a template has. */
export async function fetchPrinterTypeName(template?: Template): Promise<string | undefined> {
  const type = template?.printerType;
  const fallback = getCloudPrinterMiniProgramModel(template);
  if (!type) return fallback;
  const { data } = await PrintApi.fetchPrinterTypes({ jsonParam: { type } });
  const rows = data.rows ?? [];
  // Several types may be of one kind.
  const own =
    rows.find(({ id }) => String(id) === String(template.printerTypeId)) ??
    rows.find((row) => String(row.type) === type);
  return own?.name || rows[0]?.name || fallback;
}
