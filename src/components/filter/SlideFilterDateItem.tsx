import { StyleSheet, Text, View } from 'react-native';
import { DateUtl } from '../../core/numbers/DateUtl';
import { t } from '../../core/texts/i18n';
import { DateItem } from '../picker/DateItem';
import { DatetimePicker } from '../picker/DatetimePicker';
import { ScreenScale } from '../theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { Chip } from './Chip';
import { type DateBounds, withBound } from './dateBounds';
import { GridView } from './GridView';
import { quickSpans } from './quickSpans';

interface Props {
  dateStart?: string;
  dateEnd?: string;
  onDateSelectChanged: (bounds: DateBounds) => void;
  /** The days as they are while nobody has chosen any. */
  usual?: DateBounds;
  showExt?: boolean;
  precision?: 'day' | 'hour' | 'minute' | 'second';
  dataType?: string;
  startDisabled?: boolean;
}

/** The first and last day of a filter, to the minute on request. */
export function SlideFilterDateItem(props: Props) {
  const { dateStart, dateEnd, onDateSelectChanged, usual = {}, precision = 'day' } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const bounds = { start: dateStart, end: dateEnd };
  const hasUsual = Boolean(usual.start || usual.end);
  const isUsual =
    (dateStart || '') === (usual.start || '') && (dateEnd || '') === (usual.end || '');

  function box(end: 'start' | 'end') {
    const isFixed = end === 'start' && props.startDisabled;
    const value = bounds[end];
    const item = (
      <DateItem
        name={t(`${end}Date`)}
        startDisabled={isFixed}
        enableClear={!hasUsual || !isUsual}
        onClear={() => onDateSelectChanged(hasUsual ? usual : { ...bounds, [end]: '' })}
        onPress={() => {}}
      >
        {precision === 'day' ? value : DateUtl.monthDayTimeText(value)}
      </DateItem>
    );
    if (isFixed) return item;
    return (
      <DatetimePicker
        value={value || undefined}
        precision={precision}
        onOk={(date) => onDateSelectChanged(withBound(bounds, end, date, precision))}
      >
        {item}
      </DatetimePicker>
    );
  }

  return (
    <>
      {props.showExt ? (
        <GridView
          containerStyle={styles.grid}
          items={quickSpans(props.dataType).map(({ title, start, end }) => {
            const isChosen = start === dateStart && end === dateEnd;
            const press = () => onDateSelectChanged(isChosen && !isUsual ? usual : { start, end });
            return <Chip key={title} title={title} isChosen={isChosen} onPress={press} />;
          })}
        />
      ) : null}
      <View style={styles.bar}>
        {box('start')}
        <Text style={styles.separator}>{t('rangeTo')}</Text>
        {box('end')}
      </View>
    </>
  );
}

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    grid: { backgroundColor: 'transparent' },
    bar: {
      height: 36,
      marginHorizontal: 9,
      marginBottom: 9,
      borderRadius: 6,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      backgroundColor: colors.qk_tertiarySeparatorColor,
    },
    separator: { fontSize: ScreenScale.fontSize(11), color: colors.qk_tertiaryInfoColor },
  });
}
