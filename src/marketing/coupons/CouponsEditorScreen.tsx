import dayjs from 'dayjs';
import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { couponLimitOf } from '../../bill/paying/coupons/couponLimitOf';
import { CustomKeyboardToolbar } from '../../components/form/CustomKeyboardToolbar';
import { endEditing } from '../../components/form/endEditing';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { FormFooter } from '../../components/form/FormFooter';
import { FormRadioCell } from '../../components/form/FormRadioCell';
import { FormScroll } from '../../components/form/FormScroll';
import { NoteLink } from '../../components/form/NoteLink';
import { RemarkView } from '../../components/form/RemarkView';
import { DatePicker } from '../../components/picker/DatePicker';
import { ActionSheet } from '../../components/popup/ActionSheet';
import { AppAlert } from '../../components/popup/AppAlert';
import { askDiscount } from '../../components/popup/askDiscount';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { PromptInputDialog } from '../../components/popup/PromptInputDialog';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { DateUtl, shopNow } from '../../core/numbers/DateUtl';
import { divide, times } from '../../core/numbers/DecimalMath';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { nameFault } from '../../core/texts/nameFault';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { useDuoNewbieActivity } from '../../duo/useDuoNewbieActivity';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ChosenGoods } from '../../goods/goodsWithIds';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { BirthdayCouponsDayRangeEditView } from './BirthdayCouponsDayRangeEditView';
import { CouponEffect, CouponGoodsRange, CouponKind, CouponSending } from './Coupon';
import { showCouponShareSheet } from './CouponShareSheet';
import { CouponsStore } from './CouponsStore';
import { couponFieldText } from './couponFieldText';
import type { CouponFormRow } from './couponSections';
import type { ChosenCoupon } from './giving/SendCoupsStore';
import { prepareShare } from './prepareShare';

interface Params {
  store?: CouponsStore;
  title?: string;
  /** The page before wants the new coupon. */
  flag?: boolean;
  callback?: (coupon: Pick<ChosenCoupon, 'id' | 'num'>) => void;
  /** Does what follows the save, in place of closing the page. */
  handler?: () => void;
}

const RANGES = [
  [CouponGoodsRange.all, 'allGoods'],
  [CouponGoodsRange.part, 'partGoods'],
  [CouponGoodsRange.exceptSpecial, 'exceptSpecialGoodsTip'],
] as const;

/** In a coupon's name. */
const MOST_CHARACTERS = 9;
const LONGEST_NUMBER = 10;
const LENGTHS: Partial<Record<CouponFormRow['key'], number>> = {
  totalQuantity: 6,
  getLimit: 2,
};

/** So much off any sale may be a slip of the finger. */
const MUCH = 500;

/** A shop can say how many coupons pay for one sale; a discount is used alone. */
function whatAddsUp(isMoneyOff: boolean) {
  if (!isMoneyOff) return 'discountCouponAlone';
  const limit = stores.commonStore.businessParams.sales_bill_coupon_num_limit;
  return couponLimitOf(limit, 1) < 0 ? 'couponsAddUp' : 'couponsAddUpLimited';
}

/** A new kind of coupon, from nothing or from a copy. */
export const CouponsEditorScreen = observer(function CouponsEditorScreen(
  props: ScreenProps<Params>,
) {
  const { navigation, route } = props;
  const { title, flag, callback, handler } = route.params ?? {};
  const [store] = useState(() => route.params?.store ?? new CouponsStore());
  const page = useDuoNewbieActivity();
  const isSaving = useRef(false);
  /** The last save failed here; the server may have done it all the same. */
  const isUncertain = useRef(false);
  const leave = useUnsavedWork({
    navigation,
    route,
    hasChanges: () => store.dataHasEdit,
    draft: store.draft,
  });
  const { couponsDetail: form, couponsType, execType } = store;
  const isMoneyOff = execType === CouponEffect.moneyOff;

  useEffect(
    () => () => {
      if (isUncertain.current) EventBus.emit(EventTypes.COUPONS_CHANGED);
    },
    [],
  );

  function type(row: CouponFormRow) {
    const key = row.key as 'name';
    if (row.key === 'discountAmount' && !isMoneyOff) {
      askDiscount({
        title: t(row.title),
        hint: row.placeholder && t(row.placeholder),
        paid: form.discountAmount && times(form.discountAmount, 10),
        isInTenths: true,
        findFault(_paid, written) {
          const fault = store.checkInput('discountAmount', written);
          return fault && t(fault);
        },
        onConfirm: (paid) =>
          store.updateCouponsDetail({ discountAmount: String(divide(paid, 10)) }),
      });
      return;
    }
    PromptInputDialog.show({
      title: t(row.title),
      hint: row.placeholder && t(row.placeholder),
      defaultText: form[key],
      keyboardType: key === 'name' ? 'default' : 'numeric',
      maxLength: key === 'name' ? undefined : (LENGTHS[key] ?? LONGEST_NUMBER),
      allowNegative: false,
      findFault(text) {
        const fault = store.checkInput(key, text);
        if (fault) return t(fault);
        return key === 'name' ? nameFault(text, MOST_CHARACTERS) : undefined;
      },
      onConfirm(text) {
        store.updateCouponsDetail({ [key]: key === 'name' ? text.trim() : String(Number(text)) });
        const isMuch = isMoneyOff && !form.type && Number(text) > MUCH;
        if (row.key === 'discountAmount' && isMuch) AppAlert.alert(t('discountMoneyRemindTip'));
      },
    });
  }

  function chooseGoods() {
    const options = RANGES.map(([, text]) => t(text));
    const title = t('preferentialGoods');
    const hasGoods = form.goods.length > 0 || Boolean(form.spuRangeParam);
    ActionSheet.showActionSheetWithOptions({ title, options }, async (index) => {
      if (index < 0) return;
      const [range] = RANGES[index];
      if (range === CouponGoodsRange.part) return pickGoods();
      const question = { message: t('clearGoodsWhenSwitch'), showCancelBtn: true };
      if (!hasGoods || (await asyncConfirmAlert(question))) store.setGoods(range);
    });
  }

  function pickGoods() {
    const range = CouponGoodsRange.part;
    navigation.navigate('CommonGoodsSelectionScreen', {
      enableSelAll: true,
      enableClassMulti: true,
      selectedSpuIds: form.goods.map(({ spuId }) => spuId),
      onValueChanged(chosen: ChosenGoods[]) {
        // Who has ticked nothing, and had nothing ticked, leaves it as it was.
        if (!chosen.length && !form.goods.length) return;
        const goods = chosen.map(({ tenantSpuId, name }) => ({
          spuId: Number(tenantSpuId),
          spuName: name,
        }));
        store.setGoods(range, { goods });
      },
      onSelAllWithFilterParams: (spuRangeParam: object) => store.setGoods(range, { spuRangeParam }),
    });
  }

  function chooseShops() {
    navigation.navigate('MultiShopChooseScreen', {
      chooseList: form.shopIds,
      defaultChooseAllShop: !form.shopIds.length,
      emptyReturnNull: true,
      onSuccess(shops: CouponsStore['couponsDetail']['shopIds'] | null) {
        const shopIds = shops?.map(({ id, name }) => ({ id: Number(id), name }));
        if (shopIds) store.updateCouponsDetail({ shopIds });
      },
    });
  }

  function chooseCustomers() {
    const right = Features.coupons.grant;
    if (!PermissionSvc.hasPermissionAndShowMessage(right, t('noSendCouponsPre'))) return;
    navigation.navigate('CouponsChooseVipScreen', { store });
  }

  function press(row: CouponFormRow) {
    store.updateDataHasEdit(true);
    const choosers: Partial<Record<CouponFormRow['key'], () => void>> = {
      goods: chooseGoods,
      shopIds: chooseShops,
      vips: chooseCustomers,
    };
    const choose = choosers[row.key];
    if (choose) choose();
    else type(row);
  }

  /** The coupon is there: whatever fails from now on, the page closes. */
  async function finish(id: number) {
    const { sendType, num } = form;
    EventBus.emit(EventTypes.ADD_NEW_COUPON);
    Toast.success(t('saveSuccess'));
    if (!page.valid()) return;
    if (handler) return handler();
    if (flag) {
      const coupon = await store.readSaved(id).catch(() => undefined);
      callback?.({ ...coupon, id, num: Number(num) || 1 });
      if (page.valid()) navigation.goBack();
      return;
    }
    const shared =
      sendType === CouponSending.claimed
        ? await withLoading(() => prepareShare(id)).catch(() => undefined)
        : undefined;
    if (!page.valid()) return;
    navigation.goBack();
    if (shared) showCouponShareSheet(shared);
  }

  async function save() {
    endEditing();
    if (isSaving.current) return;
    const fault = store.fault;
    if (fault) return Toast.show(t(fault));
    isSaving.current = true;
    isUncertain.current = true;
    try {
      const id = await withLoading(() => store.saveCoup(), t('isSaving'));
      isUncertain.current = false;
      await finish(id);
    } catch (error) {
      if (page.valid()) showError(error);
    } finally {
      isSaving.current = false;
    }
  }

  function renderRow(row: CouponFormRow): ReactNode {
    const { key, options } = row;
    if (options) {
      const value = form[key as 'type'];
      const rows = options.find((option) => option.value === value)?.rows ?? [];
      return [
        <FormRadioCell
          key={key}
          title={t(row.title)}
          selectedItem={value}
          options={options.map((option) => ({ key: option.value, title: t(option.title) }))}
          onValueChanged={(chosen) => store.choose(key, chosen)}
        />,
        ...rows.map(renderRow),
      ];
    }
    if (key === 'rem') {
      return (
        <RemarkView
          key={key}
          value={form.rem}
          onChangeText={(rem) => store.updateCouponsDetail({ rem })}
        />
      );
    }
    if (key === 'startTime' || key === 'endTime') {
      return <DayRow key={key} store={store} field={key} title={t(row.title)} />;
    }
    if (couponsType === CouponKind.birthday && key === 'after') {
      return <BirthdayCouponsDayRangeEditView key={key} store={store} />;
    }
    return (
      <FormEditorCell
        key={key}
        title={t(row.title)}
        value={couponFieldText(store, key)}
        placeholder={row.placeholder && t(row.placeholder)}
        onPress={() => press(row)}
        showSeparator
      />
    );
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        enableBackToHome="ask"
        navigationTitleItem={
          title ?? t(isMoneyOff ? 'addFullDiscountCoupons' : 'addDisCountCoupons')
        }
        onLeftClickHandler={leave}
      />
      <DuoContentSafeAreaView>
        <FormScroll contentContainerStyle={styles.sections}>
          {store.content.map((section) => (
            <View key={section[0].key}>{section.map(renderRow)}</View>
          ))}
          <NoteLink text={t(whatAddsUp(isMoneyOff), { setting: t('couponUsageLimit') })} />
        </FormScroll>
        <FormFooter text={t('save')} onClick={save} />
      </DuoContentSafeAreaView>
      <CustomKeyboardToolbar />
    </Page>
  );
});

interface DayProps {
  store: CouponsStore;
  field: 'startTime' | 'endTime';
  title: string;
}

const DayRow = observer(function DayRow({ store, field, title }: DayProps) {
  const value = store.couponsDetail[field];
  const { startTime } = store.couponsDetail;
  const first = field === 'endTime' && startTime ? dayjs(startTime) : undefined;
  const day = dayjs(value || shopNow());
  return (
    <DatePicker
      title={title}
      value={(first?.isAfter(day) ? first : day).toDate()}
      minDate={first?.toDate()}
      onOk={(chosen) => store.updateCouponsDetail({ [field]: DateUtl.dateStr(chosen) })}
    >
      <FormEditorCell
        type="date"
        title={title}
        value={value}
        placeholder={t('pleaseSelect')}
        showSeparator
      />
    </DatePicker>
  );
});

const styles = StyleSheet.create({
  sections: { gap: 10, paddingBottom: 24 },
});
