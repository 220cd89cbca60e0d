import { useState } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { IconFont } from '../../components/icons/IconFont';
import { PagedList } from '../../components/list/PagedList';
import { StatusTag } from '../../components/list/StatusTag';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { piecesText } from '../../core/texts/piecesText';
import { listed } from '../../core/texts/punctuation';
import { jumpToConsumer } from '../../customer/jumpHelper';
import { PersonPicture } from '../../customer/PersonPicture';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { LikelyCustomer } from '../reportRows';
import { SmartTagCustomerStore } from './SmartTagCustomerStore';

/** Whom to tell of some goods, since they bought the like. */
export function SmartTagCustomerScreen({ route }: ScreenProps<{ tenantSpuId: number }>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new SmartTagCustomerStore(route.params.tenantSpuId));

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('recommendCustomers')} />
      <DuoContentSafeAreaView>
        <Text style={styles.tip}>{t('likelyCustomersTip')}</Text>
        <View style={styles.list}>
          <PagedList store={store} renderItem={({ item }) => <CustomerRow item={item} />} />
        </View>
      </DuoContentSafeAreaView>
    </Page>
  );
}

/** What it was that makes somebody likely to buy the goods. */
function boughtGoods({ num, classNum = 0, brandNum = 0, vxCaption }: LikelyCustomer) {
  const parts: [string, number][] = [
    [vxCaption?.classId || t('class'), classNum],
    [t('sameBrand'), brandNum],
  ];
  const known = parts.filter(([, count]) => count > 0);
  const told = known.length ? known : [[t('goods'), num] as const];
  return listed(told.map(([name, count]) => `${name} ${piecesText(count)}`));
}

function CustomerRow({ item }: { item: LikelyCustomer }) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { userName, vxCaption = {} } = item;

  function open() {
    if (!PermissionSvc.hasPermissionAndShowMessage(Features.customer.query)) return;
    jumpToConsumer(item.custId);
  }

  return (
    <TouchableOpacity accessibilityRole="button" style={styles.row} onPress={open}>
      <PersonPicture
        size={50}
        name={userName}
        gender={item.gender}
        uri={getUrlFromAllByHeight.originDocURL(item.avatar)}
      />
      <View style={styles.texts}>
        <View style={styles.head}>
          <Text style={styles.name} numberOfLines={1}>
            {userName}
          </Text>
          {vxCaption.rank ? <StatusTag text={vxCaption.rank} status="orange" /> : null}
        </View>
        <Text style={styles.reason} numberOfLines={2}>
          {t('boughtAlike', { goods: boughtGoods(item) })}
        </Text>
      </View>
      <IconFont name="ic_arrow_10" size={12} color={colors.qk_tertiaryInfoColor} />
    </TouchableOpacity>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    tip: {
      ...text.body,
      margin: 12,
      padding: 12,
      borderRadius: 20,
      borderBottomLeftRadius: 0,
      overflow: 'hidden',
      backgroundColor: colors.qk_secondaryNoticeBackgroundColor,
    },
    list: { flex: 1, marginHorizontal: 12, borderRadius: 8, overflow: 'hidden' },
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      padding: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    texts: { flex: 1, gap: 4 },
    head: { flexDirection: 'row', alignItems: 'center', gap: 8 },
    name: { ...text.name, flexShrink: 1 },
    reason: text.note,
  });
}
