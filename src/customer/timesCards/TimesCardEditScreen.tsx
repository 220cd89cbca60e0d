import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { useRenewal } from '../../components/list/useRenewal';
import { useTheme } from '../../components/theme/ThemeKit';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { nameFault } from '../../core/texts/nameFault';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { CareEditorPage } from '../care/CareEditorPage';
import { POSITIVE } from './positiveNumber';
import { ServiceRow } from './ServiceRow';
import { TimesCardEditStore } from './TimesCardEditStore';
import type { CustomerTimesCard, ServiceGoods, TimesCard } from './timesCardApi';

interface Params {
  /** On offer, or once offered. */
  card?: TimesCard;
  /** In a customer's hands. */
  cardItem?: CustomerTimesCard;
  onSaved?: () => void;
}

/** Uses are booked, and cancelled. */
const CHANGES = [EventTypes.COUPONS_TIMECARDS_REFRESH, EventTypes.SYNC_SALE];

const countFault = (text: string) => (POSITIVE.test(text) ? undefined : t('inputThanZero'));

/** Makes a card for a number of uses, changes one on offer, or shows one. */
export const TimesCardEditScreen = observer(function TimesCardEditScreen(
  props: ScreenProps<Params | undefined>,
) {
  const { navigation, route } = props;
  const { card, onSaved } = route.params ?? {};
  const { colors } = useTheme();
  const [store] = useState(() => new TimesCardEditStore(card, route.params?.cardItem));
  const { enableEdit, type, cardItem } = store;
  const { title, price, times, flag, servGoods } = store.form.record;
  const mayUse = PermissionSvc.hasPermission(Features.timesCard.timesCard);
  const state = cardItem
    ? t(flag === 1 ? 'tCIsUsing' : 'isInvalid')
    : t(flag === 1 ? 'tCInProgress' : 'alreadyEnd');

  const renew = useRenewal(() => store.renew());

  useEffect(() => {
    if (!store.cardItem) return;
    return EventBus.on(CHANGES, renew);
  }, [store, renew]);

  const chooseService = () =>
    navigation.navigate('ServiceGoodsScreen', {
      onSelect: ({ id, name, code, docId }: ServiceGoods) =>
        store.form.change({ servGoods: { id, name, code, docId } }),
    });

  return (
    <CareEditorPage
      {...props}
      title={t(type === 'query' ? 'timesCard' : 'newTimesCard')}
      hasChanges={() => store.form.hasChanges}
      fault={() => store.fault}
      save={() => store.save()}
      onSaved={onSaved}
      action={
        enableEdit
          ? undefined
          : cardItem && flag === 1 && mayUse
            ? {
                text: t('useTimesCard'),
                run: () => navigation.navigate('UseTimesCardScreen', { cardItem }),
              }
            : null
      }
      remove={
        card && enableEdit
          ? { text: t('stopTimesCard'), question: t('askStopOffer'), work: () => store.stop() }
          : undefined
      }
    >
      <FormEditorCell
        title={t('timesCardName')}
        required={enableEdit}
        value={title}
        placeholder={t('inputTCName')}
        readOnly={!enableEdit}
        clearShouldCheckVal
        showErrorToast={false}
        onValueChangeCheck={(text) => (text.trim() ? nameFault(text, 10) : t('inputTCName'))}
        onValueChange={(text) => store.form.change({ title: text })}
        showSeparator
      />
      <FormEditorCell
        title={t(cardItem ? 'balance' : 'price')}
        type="num"
        required={enableEdit}
        value={cardItem ? moneyText(Number(price)) : price}
        placeholder={t('inputTCPrice')}
        readOnly={!enableEdit}
        clearShouldCheckVal
        onValueChangeCheck={countFault}
        onValueChange={(text) => store.form.change({ price: Number(text) })}
        showSeparator
      />
      <FormEditorCell
        title={t(cardItem ? 'tCRemainderTimes' : 'timesCardTimes')}
        type="num"
        required={enableEdit}
        value={times}
        placeholder={t('inputTCTimes')}
        readOnly={!enableEdit}
        clearShouldCheckVal
        onValueChangeCheck={countFault}
        onValueChange={(text) => store.form.change({ times: Number(text) })}
        showSeparator
      />
      {type === 'query' ? (
        <FormEditorCell
          title={t('timesCardState')}
          value={state}
          valueStyle={{ color: flag === 1 ? colors.qk_redColor : colors.qk_tertiaryInfoColor }}
          readOnly
          showSeparator
        />
      ) : null}
      <FormEditorCell
        title={t('availableSer')}
        required={enableEdit}
        value={servGoods?.name}
        placeholder={t('selAvailableSer')}
        readOnly={!enableEdit}
        onPress={enableEdit ? chooseService : undefined}
      />
      {servGoods ? <ServiceRow service={servGoods} /> : null}
      {cardItem ? (
        <>
          <SeparatorLine height={10} transparent />
          <FormEditorCell
            title={t('timesCardBill')}
            value={cardItem.billNo}
            onPress={() =>
              navigation.navigate('TimesCardOpenDetailScreen', { billId: cardItem.id })
            }
          />
        </>
      ) : null}
    </CareEditorPage>
  );
});
