import { StyleSheet, Text, View } from 'react-native';
import { IconFont } from '../../components/icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { BillSuccessBG2 } from '../paying/BillSuccessBG2';

interface Props {
  isReturn?: boolean;
  title: string;
}

/** Says at the top of the page that the bill is saved, in other colours for a return. */
export function BillSuccessView({ isReturn = false, title }: Props) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const color = isReturn ? colors.qk_yellowColor : colors.qk_greenColor;
  return (
    <BillSuccessBG2 isReturn={isReturn}>
      <View style={styles.content}>
        <IconFont name={isReturn ? 'ic_rollback' : 'ic_success'} size={56} color={color} />
        <Text style={styles.title}>{title}</Text>
      </View>
    </BillSuccessBG2>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    content: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 10 },
    title: { ...text.body, color: colors.qk_primaryInfoColor },
  });
}
