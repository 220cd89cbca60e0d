import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { IconFont } from '../icons/IconFont';
import { useTheme } from '../theme/ThemeKit';

export enum SortType {
  Default = 1,
  Asc = 2,
  Desc = 3,
}

interface Props {
  sortType: SortType;
  style?: StyleProp<ViewStyle>;
}

/** The arrows behind the title of a column that can be sorted. */
export function SortIcon({ sortType, style }: Props) {
  const { colors } = useTheme();
  const colorOf = (type: SortType) =>
    sortType === type ? colors.qk_primaryColor : colors.qk_tertiaryInfoColor;
  return (
    <View style={style}>
      <IconFont
        name="ic_arrow_10_up2"
        size={9}
        color={colorOf(SortType.Asc)}
        style={styles.upper}
      />
      <IconFont name="ic_arrow_10_down2" size={9} color={colorOf(SortType.Desc)} />
    </View>
  );
}

const styles = StyleSheet.create({ upper: { marginBottom: -3 } });
