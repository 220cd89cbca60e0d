import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect, useState } from 'react';
import { FlatList, StyleSheet, Text, View } from 'react-native';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { Touchable } from '../../components/form/Touchable';
import { NewbieTaskWrapper } from '../../components/guide/newbie/NewbieTaskWrapper';
import { IconConfigs } from '../../components/icons/IconConfigs';
import { IconFont } from '../../components/icons/IconFont';
import { StatusTag } from '../../components/list/StatusTag';
import { useReading } from '../../components/list/useReading';
import { showError } from '../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { onMoneyMoved } from '../../core/events/onMoneyMoved';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { couponsText } from '../../core/texts/couponsText';
import { type TextKey, t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { jumpToConsumer } from '../../customer/jumpHelper';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { useShopUpdates } from '../../message/useShopUpdates';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { usePrintKey } from '../../print/usePrintKey';
import { BillType } from '../BillType';
import { copyBillAs } from '../copyAs/copyBillAs';
import { SaleBillCopyAs } from '../copyAs/SaleBillCopyAs';
import { returnTags } from '../returnTags';
import { BillDetailNavRightItem } from './BillDetailNavRightItem';
import { BlockCard } from './BlockCard';
import { billActions } from './billActions';
import {
  type BillDetailsFooterOption,
  BillDetailsFooterOptionIcons,
  BillDetailsFooterOptions,
  BillDetailsFooterOptionTitles,
  BillDetailsNavOptions,
  menuOption,
} from './billOptions';
import { SaleBillDetailsSKUCell, SaleBillDetailsSPUCell } from './cells/SaleBillDetailsSPUCell';
import { FooterButton } from './FooterButton';
import { SaleBillDetailsStore, type SummaryBlock } from './SaleBillDetailsStore';
import { saleHeadFields } from './saleHeadFields';
import { type CorrectionParams, useCorrection } from './useCorrection';

interface Params extends CorrectionParams {
  billId: number;
  finIoId?: number;
}

/** Up to so many lines are all in sight. */
const FEW_LINES = 10;

/** One saved sale, with everything that can still be done with it. */
export const SaleBillDetailsV2Screen = observer(function SaleBillDetailsV2Screen({
  navigation,
  route,
}: ScreenProps<Params>) {
  const { billId, finIoId } = route.params;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new SaleBillDetailsStore(Number(billId), finIoId));
  const actions = billActions(store, navigation);

  const { renew, unread } = useReading(() => store.load());

  useEffect(() => {
    // Refunded, edited or paid meanwhile.
    return onMoneyMoved(renew);
  }, [renew]);

  // Another till may be taking these goods back.
  useShopUpdates(renew);

  async function run(action: () => unknown) {
    try {
      await action();
    } catch (error) {
      showError(error);
    }
  }

  usePrintKey(() => store.billItem && run(actions.print));
  useCorrection({ navigation, route }, Boolean(store.billItem), () => run(actions.edit));

  const customerId = store.billItem?.main.compId ?? 0;
  const openCustomer =
    customerId > 0 && PermissionSvc.hasPermission(Features.customer.query)
      ? () => jumpToConsumer(customerId, undefined, true)
      : undefined;

  const { billItem, billGivenCoupons, navOptions, copyAsOptions } = store;
  const { verifiedBy, settledLater = 0 } = billItem?.main ?? {};
  const footer = store.footerOptions;
  // Whoever may not pay money out takes goods back here, and a colleague gives the money.
  const takesAllBack = !footer.includes(BillDetailsFooterOptions.REFUND);
  const titleOf = (option: BillDetailsFooterOption) =>
    takesAllBack && option === BillDetailsFooterOptions.EXCHANGE
      ? 'returnOrExchange'
      : BillDetailsFooterOptionTitles[option];
  const canCopyAs = navOptions.includes(BillDetailsNavOptions.COPY);
  const isBySku = stores.commonStore.goodsSelectionMode === 'SKU';

  return (
    <DuoContentSafeAreaView>
      <NavigationHeaderWithRoute
        navigationTitleItem={t(store.title)}
        statusBarStyle="dark-content"
        navigationRightItem={
          <View style={styles.menus}>
            {canCopyAs ? (
              <SaleBillCopyAs
                options={copyAsOptions}
                onSelect={(option) =>
                  billItem && run(() => copyBillAs(option, billItem, navigation))
                }
              />
            ) : null}
            <BillDetailNavRightItem
              options={navOptions.map(menuOption)}
              onSelect={(option) => run(actions[option])}
            />
          </View>
        }
      />
      {billItem ? (
        <FlatList
          style={styles.list}
          data={
            isBySku
              ? store.details.map((line) => ({ key: String(line.id), data: [line] }))
              : store.spuData
          }
          keyExtractor={({ key }) => key}
          initialNumToRender={8}
          ListHeaderComponent={
            <Head
              store={store}
              onCustomerPress={openCustomer}
              onParcelPress={() => run(actions.expressShipping)}
            />
          }
          ListFooterComponent={
            <>
              <Money store={store} onDebtPress={openCustomer}>
                {verifiedBy || settledLater > 0 ? (
                  <FormEditorCell
                    title={t('settledLater')}
                    value={settledLater ? moneyText(settledLater) : undefined}
                    onPress={() =>
                      navigation.navigate('VerifyBillRecordScreen', {
                        billId: billItem.main.id,
                        compId: billItem.main.compId,
                      })
                    }
                    showSeparator
                  />
                ) : null}
              </Money>
              {billGivenCoupons.length ? (
                <FormEditorCell
                  title={t('giveCoupons')}
                  value={couponsText(billGivenCoupons.length)}
                  onPress={() =>
                    navigation.navigate('CoupleCouponScreen', {
                      store,
                      type: 2,
                      onUpdate: () => store.load().catch(showError),
                    })
                  }
                  showSeparator
                />
              ) : null}
            </>
          }
          renderItem={({ item }) =>
            isBySku ? (
              <SaleBillDetailsSKUCell item={item.data[0]} />
            ) : (
              <SaleBillDetailsSPUCell
                items={item.data}
                isOpen={store.details.length <= FEW_LINES}
              />
            )
          }
        />
      ) : (
        <View style={styles.list}>{unread}</View>
      )}
      {store.editObstacle ? <Text style={styles.note}>{store.editObstacle}</Text> : null}
      {footer.length ? (
        <View style={styles.footer}>
          {footer.map((option) => (
            <NewbieTaskWrapper
              key={option}
              taskStepKey={option === 'refund' ? 'createSalesBackBillClickRefund' : undefined}
              isAbove
              style={styles.option}
            >
              <FooterButton
                title={t(titleOf(option))}
                icon={BillDetailsFooterOptionIcons[option]}
                onPress={() => run(actions[option])}
              />
            </NewbieTaskWrapper>
          ))}
        </View>
      ) : null}
    </DuoContentSafeAreaView>
  );
});

interface FieldProps {
  title: TextKey;
  value?: string | number;
  onPress?: () => void;
}

function Field({ title, value, onPress }: FieldProps) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const name = <Text style={styles.title}>{t(title)}</Text>;
  if (!onPress) {
    return (
      <View style={styles.field}>
        {name}
        <Text style={styles.value} selectable>
          {value}
        </Text>
      </View>
    );
  }
  return (
    <Touchable style={styles.field} hitSlop={8} accessibilityRole="link" onPress={onPress}>
      {name}
      <Text style={[styles.value, styles.link]}>{value}</Text>
      <IconFont name="ic_arrow_10" size={10} color={colors.qk_tertiaryInfoColor} />
    </Touchable>
  );
}

interface HeadProps {
  store: SaleBillDetailsStore;
  onCustomerPress?: () => void;
  onParcelPress: () => void;
}

const Head = observer(function Head({ store, onCustomerPress, onParcelPress }: HeadProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { billItem } = store;
  if (!billItem) return null;
  const { flag, logisNo } = billItem.main;
  return (
    <View style={styles.head}>
      {flag === 1 ? null : (
        <View style={styles.stamp}>
          <IconFont {...IconConfigs.statusInvalid} />
          <Text style={styles.stampText}>{t('billVoided')}</Text>
        </View>
      )}
      {returnTags(BillType.SALE, billItem.main).map(({ content, tone }) => (
        <View key={content} style={styles.tag}>
          <StatusTag text={t(content)} status={tone} />
        </View>
      ))}
      {saleHeadFields(billItem).map((field) => (
        <Field
          key={field.title}
          {...field}
          onPress={field.title === 'customer' ? onCustomerPress : undefined}
        />
      ))}
      {logisNo ? <Field title="waybillNo" value={logisNo} onPress={onParcelPress} /> : null}
    </View>
  );
});

interface MoneyProps {
  store: SaleBillDetailsStore;
  /** What was settled after it was paid: between that and what is still owed, so that the sums add up. */
  children: ReactNode;
  /** Leads to where the rest can be paid. */
  onDebtPress?: () => void;
}

const Money = observer(function Money({ store, children, onDebtPress }: MoneyProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { sumItems, favorItems, dueItem, realPayItem, unpaidItem, scoreItems } = store;
  const cards = (...blocks: (SummaryBlock | undefined)[]) =>
    blocks.map((block) => block && <BlockCard key={block.title} {...block} />);
  return (
    <View style={styles.money}>
      {cards(sumItems, favorItems, dueItem, realPayItem)}
      {children}
      {unpaidItem ? <BlockCard {...unpaidItem} onPress={onDebtPress} /> : null}
      {cards(scoreItems)}
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    menus: { flexDirection: 'row', gap: 12 },
    list: { flex: 1 },
    head: {
      gap: 8,
      marginVertical: 10,
      padding: 16,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    tag: { alignSelf: 'flex-start' },
    field: { flexDirection: 'row', alignItems: 'center', gap: 16 },
    title: { ...text.body, minWidth: 64 },
    value: { ...text.body, flex: 1, textAlign: 'right', color: colors.qk_primaryInfoColor },
    link: { color: colors.qk_primaryColor, textDecorationLine: 'underline' },
    // Above the fields: beside them there is no room on a phone.
    stamp: { alignItems: 'center', opacity: 0.55 },
    stampText: { ...text.note, color: colors.qk_redColor },
    money: { marginTop: 2, marginBottom: 16 },
    note: {
      ...texts(theme).note,
      paddingHorizontal: 16,
      paddingVertical: 8,
      textAlign: 'center',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    footer: {
      flexDirection: 'row',
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primarySeparatorColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    option: { flex: 1 },
  });
}
