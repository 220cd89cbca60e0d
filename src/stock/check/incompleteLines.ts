import { t } from '../../core/texts/i18n';
import { listed } from '../../core/texts/punctuation';

interface Line {
  spuCode?: string;
  colorId?: number;
  sizeId?: number;
}

interface Shown {
  mode: 'SKU' | 'SPU';
  isClothesIndustry: boolean;
}

/**
 * Names the goods whose colour or size this device doesn't know, by the row in which the user sees them;
 * nothing where all are complete.
 */
export function incompleteLines(lines: Line[], { mode, isClothesIndustry }: Shown): string {
  const isIncomplete = ({ colorId, sizeId }: Line) => !colorId || (isClothesIndustry && !sizeId);
  const bad = lines.flatMap((line, index) =>
    isIncomplete(line) ? [{ index, code: line.spuCode ?? '' }] : [],
  );
  // By style each is one row, however many of its lines are incomplete.
  const styles = [...new Set(lines.map(({ spuCode }) => spuCode ?? ''))];
  const badStyles = [...new Set(bad.map(({ code }) => code))];
  const rows =
    mode === 'SKU' ? bad : badStyles.map((code) => ({ index: styles.indexOf(code), code }));
  if (!rows.length) return '';
  const named = rows.map(({ index, code }) => t('rowOfStyle', { row: index + 1, code }));
  return t('incompleteCheckLines', {
    rows: listed(named),
    what: t(isClothesIndustry ? 'colorAndSize' : 'specification'),
  });
}
