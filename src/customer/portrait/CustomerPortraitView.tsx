import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect, useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { MenuText } from '../../components/form/MenuText';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { useReading } from '../../components/list/useReading';
import { useRenewal } from '../../components/list/useRenewal';
import { ModalDropdown } from '../../components/popup/ModalDropdown';
import { showError } from '../../components/popup/showError';
import { TipModal } from '../../components/popup/TipModal';
import { withLoading } from '../../components/popup/withLoading';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { onMoneyMoved } from '../../core/events/onMoneyMoved';
import { type TextKey, t } from '../../core/texts/i18n';
import { FittingText } from '../../platform/FittingText';
import {
  type ConsumptionPrefType,
  CustomerPortraitStore,
  type TrendType,
} from './CustomerPortraitStore';
import { PortraitChart } from './PortraitChart';

const TRENDS: [TrendType, TextKey][] = [
  ['saleMoney', 'money'],
  ['saleNum', 'quantity'],
];
const PREFERENCES: [ConsumptionPrefType, TextKey][] = [
  ['COLOR', 'color'],
  ['SIZE', 'size'],
  ['CLASS', 'goodsClassShort'],
];

interface Props {
  custId: number;
  /** Opens what he likes to wear. */
  onOpenTaste?: () => void;
  /** Reads what the children show, so that whatever failed is read again together. */
  readMore?: () => Promise<unknown>;
  /** Scrolls with the cards, above them. */
  children?: ReactNode;
}

/** What a customer bought and likes. */
export const CustomerPortraitView = observer(function CustomerPortraitView(props: Props) {
  const { custId, onOpenTaste, readMore, children } = props;
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  const [store] = useState(() => new CustomerPortraitStore(custId));
  const { unread } = useReading(() => Promise.all([store.load(), readMore?.()]));
  const renew = useRenewal(() => store.load());
  // A sale may be made beside it.
  useEffect(() => onMoneyMoved(renew), [renew]);

  const explain = () =>
    TipModal.show({
      title: t('dataInfo'),
      contentText: store.conIndicatorHelp.map(({ title, des }) => title + des).join('\n\n'),
    });

  if (!store.customerPortraitData) {
    return (
      <ScrollView contentContainerStyle={styles.cards}>
        {children}
        {unread}
      </ScrollView>
    );
  }

  return (
    <ScrollView contentContainerStyle={styles.cards}>
      {children}
      {unread}
      {store.shopItems.length ? (
        <ModalDropdown
          style={styles.shop}
          options={store.shopItems.map(({ title }) => title)}
          onSelect={(index) => withLoading(() => store.load(index)).catch(showError)}
        >
          <MenuText text={store.shopName} textStyle={styles.body} style={styles.shopName} />
        </ModalDropdown>
      ) : null}
      <Card title={t('conIndicators')} onExplain={explain}>
        <View style={styles.grid}>
          {store.consumptionStatItems.map(({ title, val }) => (
            <View key={title} style={styles.third}>
              <FittingText style={styles.figure}>{val}</FittingText>
              <Text style={styles.below}>{title}</Text>
            </View>
          ))}
        </View>
      </Card>
      <Card title={t('consumptionSums')}>
        {store.sumItems.map(({ title, val, extItems, tips }) => (
          <View key={title} style={styles.sum}>
            <View style={styles.line}>
              <Text style={styles.body}>{title}</Text>
              {tips ? <Tips text={tips} /> : null}
              <Text style={styles.value}>{val}</Text>
            </View>
            {extItems ? (
              <Text style={styles.note}>
                {extItems
                  .map(({ title: name, val: part, unit }) => `${name} ${part}${unit}`)
                  .join('　')}
              </Text>
            ) : null}
          </View>
        ))}
      </Card>
      <Card
        title={t('consumptionTrend')}
        right={
          <Pills
            options={TRENDS}
            chosen={store.consumptionTrendType}
            onChoose={(type) => store.setTrendType(type)}
          />
        }
      >
        <PortraitChart option={store.consumptionTrendChatData} />
      </Card>
      <Card
        title={t('consumptionPreference')}
        right={
          <Pills
            options={PREFERENCES}
            chosen={store.consumptionPrefType}
            onChoose={(type) => store.setPrefType(type)}
          />
        }
      >
        <PortraitChart option={store.consumptionPrefChatData} />
      </Card>
      {onOpenTaste ? (
        <Touchable style={styles.card} accessibilityRole="button" onPress={onOpenTaste}>
          <View style={styles.head}>
            <Text style={styles.heading}>{t('wearingTaste')}</Text>
            <View style={styles.right}>
              <IconFont name="ic_arrow_10" size={13} color={theme.colors.qk_quaternaryInfoColor} />
            </View>
          </View>
        </Touchable>
      ) : null}
    </ScrollView>
  );
});

function Tips({ text, onPress = () => TipModal.show({ contentText: text ?? '' }) }: TipsProps) {
  const { colors } = useTheme();
  return (
    <Touchable
      hitSlop={10}
      accessibilityRole="button"
      accessibilityLabel={t('explanation')}
      onPress={onPress}
    >
      <IconFont name="ic_tips" size={15} color={colors.qk_quaternaryInfoColor} />
    </Touchable>
  );
}

interface TipsProps {
  text?: string;
  onPress?: () => void;
}

interface CardProps {
  title: string;
  onExplain?: () => void;
  right?: ReactNode;
  children: ReactNode;
}

function Card({ title, onExplain, right, children }: CardProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.card}>
      <View style={styles.head}>
        <Text style={styles.heading}>{title}</Text>
        {onExplain ? <Tips onPress={onExplain} /> : null}
        <View style={styles.right}>{right}</View>
      </View>
      {children}
    </View>
  );
}

function Pills<Key extends string>(props: {
  options: [Key, TextKey][];
  chosen: Key;
  onChoose: (key: Key) => void;
}) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return props.options.map(([key, title]) => (
    <Touchable
      key={key}
      hitSlop={8}
      accessibilityRole="button"
      aria-selected={key === props.chosen}
      aria-pressed={key === props.chosen}
      style={[styles.pill, key === props.chosen && styles.chosen]}
      onPress={() => props.onChoose(key)}
    >
      <Text style={[styles.caption, key === props.chosen && styles.chosenText]}>{t(title)}</Text>
    </Touchable>
  ));
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    cards: { padding: 10, gap: 10 },
    shop: { alignSelf: 'flex-start' },
    shopName: {
      minWidth: 60,
      height: 28,
      paddingHorizontal: 10,
      borderRadius: 4,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    card: {
      borderRadius: 8,
      paddingHorizontal: 14,
      paddingBottom: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    head: { height: 50, flexDirection: 'row', alignItems: 'center', gap: 8 },
    heading: text.heading,
    right: { flex: 1, flexDirection: 'row', justifyContent: 'flex-end', gap: 8 },
    grid: { flexDirection: 'row', flexWrap: 'wrap' },
    third: {
      flexGrow: 1,
      flexBasis: '33.3%',
      minWidth: 92,
      alignItems: 'center',
      paddingVertical: 10,
      gap: 6,
    },
    figure: { ...text.figure, fontSize: ScreenScale.fontSize(20) },
    below: { ...text.note, textAlign: 'center' },
    note: text.note,
    body: text.body,
    sum: { paddingVertical: 8, gap: 4 },
    line: { flexDirection: 'row', alignItems: 'center', gap: 6 },
    value: { ...text.amount, flex: 1, textAlign: 'right' },
    caption: text.caption,
    pill: {
      minWidth: 49,
      height: 24,
      borderRadius: 12,
      paddingHorizontal: 8,
      alignItems: 'center',
      justifyContent: 'center',
      borderWidth: StyleSheet.hairlineWidth,
      borderColor: colors.qk_secondaryButtonBorderColor,
    },
    chosen: {
      backgroundColor: colors.qk_primaryButtonColor,
      borderColor: colors.qk_primaryButtonColor,
    },
    chosenText: { color: colors.qk_depthBgInfoColor },
  });
}
