import { observer } from 'mobx-react-lite';
import { StyleSheet } from 'react-native';
import { t } from '../../core/texts/i18n';
import { writtenDays } from '../../core/texts/writtenDay';
import { MenuText } from '../form/MenuText';
import { DropdownMenu } from '../popup/DropdownMenu';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';
import type { DateBounds } from './dateBounds';
import { quickSpans } from './quickSpans';

/** The days that a list shows, in as few words as there are. */
export function periodText({ start, end }: DateBounds) {
  const span = quickSpans().find((one) => one.start === start && one.end === end);
  if (span) return span.title;
  return start || end ? writtenDays(start, end) : t('allDays');
}

interface Props {
  days: DateBounds;
  onChoose: (days: DateBounds) => void;
  /** Opens the page's own filter. */
  onOther: () => void;
}

/** Says above a list which days it shows, and offers others. */
export const PeriodMenu = observer(function PeriodMenu({ days, onChoose, onOther }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const spans = quickSpans();
  const items = [...spans.map(({ title }) => title), t('customRange')];
  return (
    <DropdownMenu
      items={items.map((title, key) => ({ key, title }))}
      style={styles.menu}
      onSelectItem={({ key }) => (spans[key] ? onChoose(spans[key]) : onOther())}
    >
      <MenuText text={periodText(days)} textStyle={styles.text} />
    </DropdownMenu>
  );
});

function getStyles(theme: Theme) {
  return StyleSheet.create({
    menu: { height: 44, justifyContent: 'center', paddingHorizontal: 8 },
    text: { ...texts(theme).note, fontWeight: '600', color: theme.colors.qk_primaryInfoColor },
  });
}
