import { StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { AppAlert } from '../../components/popup/AppAlert';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { FittingText } from '../../platform/FittingText';

interface Props {
  title?: string;
  value?: string | number;
  valueColor?: string;
  /** What counts into it; shown on a press. */
  tips?: string;
}

/** A sum of the stock's movements. */
export function StockFlowSumItem({ title = '', value, valueColor, tips }: Props) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.item}>
      <FittingText style={[styles.value, valueColor ? { color: valueColor } : undefined]}>
        {String(value ?? '')}
      </FittingText>
      <Touchable
        role={tips ? 'button' : undefined}
        style={styles.head}
        hitSlop={8}
        disabled={!tips}
        onPress={() => AppAlert.alert(title, tips)}
      >
        <Text style={styles.title}>{title}</Text>
        {tips ? <IconFont name="ic_tips" size={15} color={colors.qk_tertiaryInfoColor} /> : null}
      </Touchable>
    </View>
  );
}

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    item: { flex: 1, alignItems: 'center', gap: 4 },
    value: { ...text.figure, fontSize: 28, fontWeight: 'normal' },
    head: { flexDirection: 'row', alignItems: 'center', gap: 4 },
    title: text.caption,
  });
}
