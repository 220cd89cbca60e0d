import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { EventTypes } from '../../core/events/EventTypes';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { CardListPage } from '../cardLists/CardListPage';
import { CardListStore } from '../cardLists/CardListStore';
import { CardRow } from '../cardLists/CardRow';
import { ShapeButton } from '../cardLists/ShapeButton';
import { type TimesCard, timesCardApi } from './timesCardApi';

const TABS = [
  [1, 'tCInProgress'],
  [0, 'alreadyEnd'],
] as const;

const CHANGES = [EventTypes.TIMES_CARD_OPEN];

interface Params {
  /** One of them is chosen for a sale. */
  onSelect?: (card: TimesCard) => void;
}

/** The cards for a number of uses that the shop offers. */
export const TimesCardListScreen = observer(function TimesCardListScreen({
  navigation,
  route,
}: ScreenProps<Params | undefined>) {
  const onSelect = route.params?.onSelect;
  const [store] = useState(() => new CardListStore(timesCardApi.offered, {}, 1));
  const edit = (card?: TimesCard) =>
    navigation.navigate('TimesCardEditScreen', {
      card,
      onSaved: () => store.reload().catch(() => undefined),
    });

  function open(card: TimesCard) {
    if (!onSelect) return edit(card);
    onSelect(card);
    navigation.goBack();
  }

  function add() {
    if (PermissionSvc.hasPermissionAndShowMessage(Features.timesCard.timesCard)) edit();
  }

  return (
    <CardListPage
      store={store}
      title={t(onSelect ? 'pleaseSelTimesCard' : 'timesCards')}
      tabs={onSelect ? undefined : TABS}
      searchHint={t('searchOffers')}
      action={{ title: t('add'), run: add }}
      follows={CHANGES}
      renderItem={({ item }) => (
        <CardRow
          title={item.title}
          lines={[t('usesOf', { num: item.times }), item.servGoods?.name]}
          figure={moneyText(item.price)}
          onPress={() => open(item)}
          buttons={
            onSelect || item.flag !== 1 ? undefined : (
              <ShapeButton
                title={t('openTimesCard')}
                onPress={() => navigation.navigate('TimesCardOpenScreen', { card: item })}
              />
            )
          }
        />
      )}
    >
      {onSelect ? null : (
        <View style={styles.links}>
          <FormEditorCell
            title={t('cardHolders')}
            onPress={() => navigation.navigate('HoldTimesCardCustScreen')}
            showSeparator
          />
          <FormEditorCell
            title={t('cardUses')}
            onPress={() => navigation.navigate('TimesCardUseDetailScreen')}
          />
        </View>
      )}
    </CardListPage>
  );
});

const styles = StyleSheet.create({
  links: { marginBottom: 10 },
});
