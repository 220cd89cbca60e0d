import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import { useReading } from '../../components/list/useReading';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { CardTemplate } from '../card/memberCardApi';
import { CardRow } from '../cardLists/CardRow';
import { PersonPicture } from '../PersonPicture';
import { DefaultCardModel } from './CardModel';
import { VIPCardStore } from './VIPCardStore';

/** The membership cards of a business, of which each shop uses one. */
export const CardListScreen = observer(function CardListScreen({
  navigation,
  route,
}: ScreenProps<{ store?: VIPCardStore } | undefined>) {
  const [store] = useState(() => route.params?.store ?? new VIPCardStore());
  const { renew, emptiness } = useReading(() => store.loadCardList());
  const mayEdit = PermissionSvc.hasPermission(Features.appMarket.editVipCard);
  const { shopCardId } = stores.commonStore;

  async function bind({ id }: CardTemplate) {
    if (
      id === shopCardId ||
      !PermissionSvc.hasPermissionAndShowMessage(Features.appMarket.editVipCard)
    )
      return;
    if (!(await asyncConfirmAlert({ message: t('askBindCard'), showCancelBtn: true }))) return;
    try {
      await withLoading(() => store.changeCard(Number(id)));
      navigation.replace('VIPCardIndexScreen', { store: new VIPCardStore() });
    } catch (error) {
      showError(error);
    }
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('vipCards')}
        navigationRightItem={mayEdit ? t('add') : undefined}
        onRightClickHandler={() => navigation.navigate('AddNewCardScreen', { onSuccess: renew })}
      />
      <DuoContentSafeAreaView>
        <ScrollView contentContainerStyle={styles.rows}>
          {store.cardList.map((card) => (
            <CardRow
              key={card.id}
              picture={
                <PersonPicture name={card.shopName} uri={new DefaultCardModel(card).shopLogo.uri} />
              }
              title={card.shopName ?? ''}
              lines={[]}
              tag={card.id === shopCardId ? { text: t('cardInUse'), status: 'success' } : undefined}
              onPress={() => bind(card)}
            />
          ))}
          {store.cardList.length ? null : emptiness}
        </ScrollView>
      </DuoContentSafeAreaView>
    </Page>
  );
});

const styles = StyleSheet.create({
  rows: { paddingVertical: 10 },
});
