import { StyleSheet, TouchableOpacity, View } from 'react-native';
import { IconFont } from '../../components/icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { FittingText } from '../../platform/FittingText';

interface Props {
  titles?: string[];
  /** The row of headings. */
  menu?: boolean;
  /** The columns that lead to somebody's own days. */
  eventColumns?: number[];
  onNavStaffStatisticsDetail?: () => void;
}

/** A row of an attendance table. */
export function AttendanceInfoRow(props: Props) {
  const { titles = [], menu, eventColumns = [], onNavStaffStatisticsDetail } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={[styles.row, menu && styles.menu]}>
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
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      flexDirection: 'row',
      borderRadius: 8,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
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
    text: { ...text.note, flexShrink: 1, color: colors.qk_primaryInfoColor },
    heading: { color: colors.qk_tertiaryInfoColor },
  });
}
