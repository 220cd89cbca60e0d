import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { IconFont } from '../../components/icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { FittingText } from '../../platform/FittingText';

interface Props {
  titles?: string[];
  /** Below them. */
  note?: string;
  /** The row of headings. */
  menu?: boolean;
  /** The columns that lead to somebody's own days. */
  eventColumns?: number[];
  onNavStaffStatisticsDetail?: () => void;
}

/** A row of an attendance table. */
export function AttendanceInfoRow(props: Props) {
  const { titles = [], note, menu, eventColumns = [], onNavStaffStatisticsDetail } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={[styles.card, menu && styles.menu]}>
      <View style={styles.row}>
        {titles.map((title, index) => {
          const leadsOn = eventColumns.includes(index);
          return (
            <TouchableOpacity
              // biome-ignore lint/suspicious/noArrayIndexKey: two columns can read the same
              key={index}
              style={styles.cell}
              disabled={!leadsOn}
              onPress={onNavStaffStatisticsDetail}
            >
              <FittingText style={[styles.text, menu && styles.heading]} numberOfLines={2}>
                {title}
              </FittingText>
              <IconFont name="ic_arrow_10" size={10} color={leadsOn ? '#8C8C8C' : 'transparent'} />
            </TouchableOpacity>
          );
        })}
      </View>
      {note ? <Text style={styles.note}>{note}</Text> : null}
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    card: { borderRadius: 8, backgroundColor: colors.qk_secondaryBackgroundColor },
    row: { flexDirection: 'row' },
    note: { ...text.note, paddingHorizontal: 12, paddingBottom: 10, color: colors.qk_redColor },
    menu: { backgroundColor: colors.qk_primaryBackgroundColor },
    cell: {
      flex: 1,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'center',
      gap: 4,
      paddingVertical: 12,
      paddingHorizontal: 4,
    },
    text: {
      ...text.note,
      flexShrink: 1,
      textAlign: 'center',
      color: colors.qk_primaryInfoColor,
    },
    heading: { color: colors.qk_tertiaryInfoColor },
  });
}
