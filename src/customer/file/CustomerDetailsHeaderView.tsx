import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { NoteLink } from '../../components/form/NoteLink';
import { Touchable } from '../../components/form/Touchable';
import { FirstTimeHint } from '../../components/guide/FirstTimeHint';
import { IconFont } from '../../components/icons/IconFont';
import { Toast } from '../../components/popup/Toast';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { DateUtl } from '../../core/numbers/DateUtl';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { FittingText } from '../../platform/FittingText';
import { callCustomer } from '../callParty';
import { AskedCodes } from '../memberCard/AskedCodes';
import { genderText } from '../page/CustomerPageConfig';
import {
  type CustomerDetailsStore,
  CustomerHeaderSumItemType as Item,
} from './CustomerDetailsStore';
import { explainBalance } from './explainBalance';
import { HeldDeposits } from './HeldDeposits';

const LABEL_GAP = 6;

interface Props {
  store: CustomerDetailsStore;
  navigation: ScreenProps['navigation'];
  disabledEdit?: boolean;
}

/** Who it is, and what he has of the shop. */
export const CustomerDetailsHeaderView = observer(function CustomerDetailsHeaderView(props: Props) {
  const { store, navigation, disabledEdit } = props;
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  const [showsAll, setShowsAll] = useState(false);
  const { userCust, labels = [] } = store.custItem ?? {};
  if (!userCust) return null;
  const { id, userName, gender, createdDate } = userCust;

  function openBalance() {
    const { receiveMoney, chargeCheck } = Features.customer;
    if (![receiveMoney, chargeCheck].some((right) => PermissionSvc.hasPermission(right))) {
      Toast.show(t('hasNoPermission'));
      return;
    }
    navigation.navigate('CustomerBalanceDetailScreen', { custId: id, dwxxId: id, disabledEdit });
  }

  const open: Record<string, () => void> = {
    [Item.score]: () => {
      if (!PermissionSvc.hasPermissionAndShowMessage(Features.customer.query)) return;
      navigation.navigate('CustomerScoreScreen', { custId: id, disabledEdit });
    },
    [Item.balance]: openBalance,
    [Item.coupons]: () => navigation.navigate('CustomerCouponsScreen', { custId: id }),
    ...(PermissionSvc.hasPermission(Features.timesCard.timesCard) && {
      [Item.timesCard]: () =>
        navigation.navigate('CusomerTimesCardScreen', { compId: id, custBaseInfo: userCust }),
    }),
  };

  return (
    <View style={styles.header}>
      <View style={styles.who}>
        <View style={styles.picture}>
          <Text style={styles.initial}>{String(userName).slice(0, 1)}</Text>
        </View>
        <View style={styles.lines}>
          <View style={styles.line}>
            <Text style={styles.name} numberOfLines={1}>
              {userName}
            </Text>
            <Text style={styles.note}>{genderText(gender)}</Text>
            {Number(userCust.vipFlag) ? <Text style={styles.tag}>{t('member')}</Text> : null}
            {userCust.svip ? <Text style={styles.tag}>{userCust.svip.name}</Text> : null}
          </View>
          <View style={styles.line}>
            {store.mobile ? (
              <Touchable
                hitSlop={10}
                accessibilityRole="button"
                onPress={() => callCustomer(userCust.mobile)}
              >
                <Text style={styles.phone}>{store.mobile}</Text>
              </Touchable>
            ) : null}
            <Text style={styles.note} numberOfLines={1}>
              {createdDate ? t('registeredOn', { date: DateUtl.dateText(createdDate) }) : ''}
            </Text>
          </View>
        </View>
      </View>
      {labels.length ? (
        <Touchable
          style={[styles.labels, !showsAll && styles.twoRows]}
          accessibilityRole="button"
          accessibilityLabel={t('customerLabel')}
          onPress={() => setShowsAll(!showsAll)}
        >
          {labels.map(({ id: labelId, labelName }) => (
            <Text key={labelId} style={styles.tag}>
              {labelName}
            </Text>
          ))}
        </Touchable>
      ) : null}
      <FirstTimeHint
        storageKey="customer-sum-bar"
        text={t('sumBarGuide')}
        isReady={Boolean(store.custBSItem && store.custStatSalesItem)}
        isForEverybody
      >
        <View style={styles.sums}>
          {store.sumBarItems.map(({ key, title = key, value }) => (
            <View key={key} style={styles.sum}>
              <Touchable
                style={styles.pressed}
                accessibilityRole="button"
                disabled={!open[key]}
                onPress={open[key]}
              >
                <FittingText style={styles.value}>{value}</FittingText>
                <FittingText style={styles.below}>{t(title)}</FittingText>
              </Touchable>
              {key === Item.balance && store.hasBalanceTips ? (
                <Touchable
                  style={styles.tips}
                  hitSlop={10}
                  accessibilityRole="button"
                  accessibilityLabel={t('explanation')}
                  onPress={() => explainBalance(store)}
                >
                  <IconFont name="ic_tips" size={14} color={theme.colors.qk_quaternaryInfoColor} />
                </Touchable>
              ) : null}
            </View>
          ))}
        </View>
      </FirstTimeHint>
      {store.money.slice(1).map(({ title, value }) => (
        <NoteLink key={title} text={`${t(title)} ${value}`} />
      ))}
      <HeldDeposits figures={store.custBSItem} />
      <AskedCodes custId={id} />
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  const tagHeight = ScreenScale.fontSize(20);
  return StyleSheet.create({
    header: { paddingTop: 12, backgroundColor: colors.qk_secondaryBackgroundColor },
    who: { flexDirection: 'row', alignItems: 'center', gap: 12, paddingHorizontal: 16 },
    picture: {
      width: 50,
      height: 50,
      borderRadius: 25,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: colors.qk_primaryFillColor,
    },
    initial: text.title,
    lines: { flex: 1, gap: 6 },
    line: {
      flexDirection: 'row',
      flexWrap: 'wrap',
      alignItems: 'center',
      columnGap: 10,
      rowGap: 4,
    },
    name: { ...text.title, flexShrink: 1 },
    phone: text.link,
    note: text.note,
    below: { ...text.note, textAlign: 'center' },
    labels: {
      flexDirection: 'row',
      flexWrap: 'wrap',
      gap: LABEL_GAP,
      marginHorizontal: 16,
      marginTop: 10,
      marginBottom: 4,
    },
    // Some customers have dozens. A press shows them.
    twoRows: { maxHeight: 2 * tagHeight + LABEL_GAP, overflow: 'hidden' },
    tag: { ...text.tag, paddingVertical: 0, lineHeight: tagHeight },
    sums: { flexDirection: 'row', paddingVertical: 10 },
    sum: { flex: 1, paddingHorizontal: 4 },
    pressed: { minHeight: 44, alignItems: 'center', justifyContent: 'center', gap: 4 },
    value: text.amount,
    // Beside the word: the figure may need all the room.
    tips: { position: 'absolute', right: 6, bottom: 4 },
  });
}
