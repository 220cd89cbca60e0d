import { type PrintSettings, standardPrintSettings } from '../../src/print/printSettings';
import type { Session } from '../core/people/session';
import { belongsToShop, insert, records, update } from '../core/records/record';

belongsToShop('printSetting', 'tagTemplate');

const savedSetting = (printBillType: string, { shopId, ...session }: Session) =>
  records('printSetting', { printBillType, shopId }, { ...session, shopId })[0];

/** How a shop prints a kind of bill where its printers have no templates. */
export function printSettingsOf(printBillType: string, session: Session): PrintSettings {
  const saved = savedSetting(printBillType, session)?.settings;
  return { ...standardPrintSettings(printBillType), ...saved };
}

export function savePrintSettings(settings: PrintSettings, session: Session) {
  const { printBillType } = settings;
  const saved = savedSetting(printBillType, session);
  if (saved) update('printSetting', saved.id, { settings }, session);
  else insert('printSetting', { printBillType, settings }, session);
}
