import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { useReading } from '../../components/list/useReading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { EventName } from '../../core/usage/EventName';
import { track } from '../../core/usage/track';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { CustomerPicture } from '../CustomerPicture';
import { CustomerPortraitStore } from './CustomerPortraitStore';
import { PortraitChart } from './PortraitChart';
import { ProfileCustomer } from './ProfileCustomer';
import { colorOf, sharesChart, slicesOf } from './sharesChart';
import { tasteOf } from './tasteOf';

/** What a customer likes to wear, at a glance. */
export function CustomerProfileScreen({ route }: ScreenProps<{ custId: number }>) {
  const { custId } = route.params;
  return <Profile key={custId} custId={custId} />;
}

const Profile = observer(function Profile({ custId }: { custId: number }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new CustomerPortraitStore(custId));
  const [who] = useState(() => new ProfileCustomer(custId));

  const { unread } = useReading(() => Promise.all([store.load(), who.load()]));
  useEffect(() => {
    track(EventName.UA_CUSTOMER, { step: '客户画像' });
    return who.addObs();
  }, [who]);

  const { material, colors, figures } = tasteOf(store);
  const { classPreference, colorPreference } = store.customerPortraitData?.preferences ?? {};
  const charts = [
    { title: t('tasteIn', { name: t('goodsClassShort') }), shares: classPreference },
    { title: t('tasteIn', { name: colors.name }), shares: colorPreference },
  ];
  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('wearingTaste')} />
      {who.customer && store.customerPortraitData ? (
        <DuoContentSafeAreaView>
          <ScrollView contentContainerStyle={styles.cards}>
            <View style={[styles.card, styles.who]}>
              <CustomerPicture customer={who.customer} size={90} />
              <View style={styles.lines}>
                <Row name={t('personName')} value={who.customer.userName} />
                <Row {...material} />
                <Text style={styles.note}>{colors.name}</Text>
                {colors.bars.map((bar) => (
                  <CustomerProfileColorPercentColumnView key={bar.name} item={bar} />
                ))}
              </View>
            </View>
            <View style={[styles.card, styles.figures]}>
              {figures.map((figure) => (
                <View key={figure.name} style={styles.figure}>
                  <Row {...figure} />
                </View>
              ))}
            </View>
            {charts.map(({ title, shares }) => (
              <View key={title} style={styles.card}>
                <Text style={styles.heading}>{title}</Text>
                <PortraitChart option={sharesChart(slicesOf(shares))} />
              </View>
            ))}
          </ScrollView>
        </DuoContentSafeAreaView>
      ) : (
        unread
      )}
    </Page>
  );
});

function Row({ name, value }: { name: string; value?: string }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.row}>
      <Text style={styles.note}>{name}</Text>
      <Text style={styles.value} numberOfLines={1}>
        {value}
      </Text>
    </View>
  );
}

interface ColorBar {
  name: string;
  rgb?: string;
  percent: number;
}

function CustomerProfileColorPercentColumnView({ item }: { item: ColorBar }) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { name, rgb, percent } = item;
  const backgroundColor = rgb ? colorOf(rgb) : colors.qk_primaryColor;
  return (
    <View style={styles.row}>
      <Text style={styles.color} numberOfLines={1}>
        {name}
      </Text>
      <View style={styles.track}>
        <View style={[styles.bar, { width: `${percent}%`, backgroundColor }]} />
      </View>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    cards: { padding: 10, gap: 10 },
    card: { borderRadius: 8, padding: 14, backgroundColor: colors.qk_secondaryBackgroundColor },
    who: { flexDirection: 'row', gap: 20 },
    lines: { flex: 1, gap: 8 },
    row: { flexDirection: 'row', alignItems: 'center', gap: 8 },
    note: text.note,
    value: { ...text.body, flex: 1, textAlign: 'right' },
    color: { ...text.note, width: '30%' },
    track: { flex: 1 },
    bar: {
      height: 10,
      borderRadius: 2,
      borderWidth: StyleSheet.hairlineWidth,
      borderColor: colors.qk_secondaryButtonBorderColor,
    },
    figures: { flexDirection: 'row', flexWrap: 'wrap', rowGap: 12 },
    figure: { width: '50%', paddingHorizontal: 8 },
    heading: text.heading,
  });
}
