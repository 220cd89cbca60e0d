import type { SkuId } from '../../src/goods/editor/GoodsDetail';
import { barcodeBy, MOST_LETTERS, type RuleItem } from '../../src/settings/goods/barcodeRule';
import { param } from '../core/params';
import type { Session } from '../core/people/session';
import { run, value } from '../core/records/db';
import { type Rec, settingOf } from '../core/records/record';
import { withCheckDigit } from './withCheckDigit';

function nextNumber(name: string) {
  run('INSERT INTO counter VALUES(?, 1) ON CONFLICT DO UPDATE SET num = num + 1', name);
  return value<number>('SELECT num FROM counter WHERE name = ?', name) ?? 0;
}

/** A 2 in front stands for a shop's own codes, and its number keeps them apart from those of others who send it goods. */
function numbered({ unitId }: Session): string {
  const num = String(nextNumber(`${unitId} barcode`)).padStart(7, '0');
  return withCheckDigit(`2${String(unitId).padStart(4, '0')}${num}`);
}

/**
 * The barcode of a new colour and size, by the unit's rule if it has one. Where that one is taken, a
 * running number stands behind it, or in its place when the whole gets too long.
 */
export function newBarcode(
  { code, marketDate }: Rec<'dres_style'>,
  { colorId, sizeId }: SkuId,
  isTaken: (barcode: string) => boolean,
  session: Session,
): string {
  const { styleUseBarcode = 1 } = settingOf('barcodeSwitch', session);
  if (styleUseBarcode !== 1) return '';
  const items: RuleItem[] = settingOf('barcodeRule', session).items ?? [];
  const isRuled = param('unit', session.unitId, 'rofa_barcode_mode') === '0' && items.length > 0;
  const ruled = isRuled
    ? barcodeBy(items, {
        styleCode: String(code ?? ''),
        color: String(colorId || ''),
        size: String(sizeId || ''),
        marketDate: String(marketDate ?? '')
          .replaceAll('-', '')
          .slice(0, 8),
        nextNumber: () => nextNumber(`${session.unitId} barcode rule`),
      })
    : '';
  let barcode = ruled;
  for (let again = 1; !barcode || barcode.length > MOST_LETTERS || isTaken(barcode); again += 1) {
    const isShort = ruled && `${ruled}${again}`.length <= MOST_LETTERS;
    barcode = isShort ? `${ruled}${again}` : numbered(session);
  }
  return barcode;
}
