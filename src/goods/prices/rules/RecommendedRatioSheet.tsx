import {
  ScrollView,
  StyleSheet,
  Text,
  TouchableOpacity,
  useWindowDimensions,
  View,
} from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { SecondaryButton } from '../../../components/form/SecondaryButton';
import { SlideModal } from '../../../components/picker/SlideModal';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { divide, round } from '../../../core/numbers/DecimalMath';
import { shortFigure } from '../../../core/texts/figureText';
import { t } from '../../../core/texts/i18n';
import { RECOMMENDED_RATIO_ITEMS, type RecommendedRatio } from './priceRulePreview';

interface SheetProps {
  onApply: (item: RecommendedRatio) => void;
}

/** Ratios that kinds of shops usually take, each adopted with a tap. */
export const RecommendedRatioSheet = {
  show(props: SheetProps) {
    SlideModal.show(<Sheet {...props} />, { slideModalType: 'bottom' });
  },
  hide: () => SlideModal.hide(),
};

function Sheet({ onApply }: SheetProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { height } = useWindowDimensions();
  const { bottom } = useSafeAreaInsets();
  return (
    <View style={[styles.sheet, { maxHeight: height * 0.85, paddingBottom: bottom + 12 }]}>
      <View style={styles.head}>
        <TouchableOpacity
          style={styles.close}
          accessibilityRole="button"
          onPress={() => RecommendedRatioSheet.hide()}
        >
          <Text style={styles.closeText}>{t('close')}</Text>
        </TouchableOpacity>
        <Text style={styles.title}>{t('recommendedRatio')}</Text>
        <View style={styles.close} />
      </View>
      <ScrollView>
        {RECOMMENDED_RATIO_ITEMS.map((item) => (
          <Row key={item.key} item={item} onApply={onApply} />
        ))}
        <Text style={styles.disclaimer}>{t('recommendedRatioDisclaimer')}</Text>
      </ScrollView>
    </View>
  );
}

function Row({ item, onApply }: SheetProps & { item: RecommendedRatio }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { titleKey, tagKey, rangeKey, marginKey, ratio } = item;
  const multiplier = shortFigure(round(divide(ratio, 100), 2));
  return (
    <View style={styles.row}>
      <View style={styles.texts}>
        <View style={styles.names}>
          <Text style={styles.name}>{t(titleKey)}</Text>
          {tagKey ? <Text style={styles.tag}>{t(tagKey)}</Text> : null}
        </View>
        <Text style={styles.note}>{`${t(rangeKey)} / ${t(marginKey)}`}</Text>
      </View>
      <View style={styles.offer}>
        <Text style={styles.name}>{t('recommendedRatioMultiplier', { multiplier, ratio })}</Text>
        <SecondaryButton
          isSmall
          text={t('adopt')}
          accessibilityLabel={`${t('adopt')} ${t(titleKey)}`}
          onPress={() => onApply(item)}
        />
      </View>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    sheet: {
      // As wide as sheets are, which isn't the whole of a tablet.
      width: '100%',
      borderTopLeftRadius: 12,
      borderTopRightRadius: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    head: { height: 48, flexDirection: 'row', alignItems: 'center' },
    close: { width: 72, height: 48, alignItems: 'center', justifyContent: 'center' },
    closeText: text.note,
    title: { ...text.heading, flex: 1, textAlign: 'center' },
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      paddingHorizontal: 16,
      paddingVertical: 12,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primaryBorderColor,
    },
    texts: { flex: 1, gap: 4 },
    names: { flexDirection: 'row', alignItems: 'center', gap: 6 },
    name: text.value,
    tag: text.tag,
    note: text.note,
    offer: { alignItems: 'flex-end', gap: 6 },
    disclaimer: { ...text.caption, margin: 16, textAlign: 'center' },
  });
}
