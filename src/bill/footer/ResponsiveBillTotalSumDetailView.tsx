import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { ModalContainer } from '../../components/popup/ModalContainer';
import { useOverlay } from '../../components/popup/useOverlay';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';

interface SumItem {
  title: string;
  value: number | string;
  /** Its value is an amount, and is written as one. */
  isMoney?: boolean;
}

interface Props {
  visible: boolean;
  items: readonly SumItem[];
  onDismiss: () => void;
}

/** The sums of a bill in detail, on a panel that rises from the bottom. */
export function ResponsiveBillTotalSumDetailView({ visible, items, onDismiss }: Props) {
  useOverlay(
    visible ? (
      <ModalContainer
        animationIn="slideInUp"
        containerStyle={{ justifyContent: 'flex-end' }}
        onModalDidHidden={onDismiss}
      >
        <Sheet items={items} />
      </ModalContainer>
    ) : undefined,
    onDismiss,
  );
  return null;
}

function Sheet({ items }: Pick<Props, 'items'>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { bottom } = useSafeAreaInsets();
  return (
    <View style={[styles.sheet, { paddingBottom: bottom + 16 }]}>
      <Text style={styles.title}>{t('billSums')}</Text>
      {items.map((item) => (
        <SumItemView key={item.title} {...item} />
      ))}
    </View>
  );
}

export function SumItemView({ title, value, isMoney }: SumItem) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.row}>
      <Text style={styles.rowTitle}>{title}</Text>
      <Text style={styles.value}>{isMoney ? moneyText(Number(value)) : value}</Text>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    sheet: {
      paddingHorizontal: 20,
      borderTopLeftRadius: 14,
      borderTopRightRadius: 14,
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    title: { ...text.heading, lineHeight: 48, textAlign: 'center' },
    row: {
      height: 34,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
    },
    rowTitle: text.body,
    value: text.name,
  });
}
