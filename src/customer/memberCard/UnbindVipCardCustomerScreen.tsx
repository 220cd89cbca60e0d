import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { withConsent } from '../../bill/refund/withConsent';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { ServerResponse } from '../../net/NetClient';
import type { Rows } from '../../net/operation';
import { CustomerApiSvc } from '../CustomerApiSvc';
import type { CustomerItem } from '../CustomerItem';
import { CardListPage } from '../cardLists/CardListPage';
import { CardListStore } from '../cardLists/CardListStore';
import { CardRow } from '../cardLists/CardRow';
import { ShapeButton } from '../cardLists/ShapeButton';
import { AskedCodes } from './AskedCodes';

interface CardVisitor {
  id: number;
  nickName: string;
  mobile?: string;
  cardNo?: string;
  /** Whose card it is by now. */
  custId?: number;
  /** Nobody has named him yet: he may be another customer. Only our own server says so. */
  isUnnamed?: number;
  vxCaption?: { custId?: string };
}

const visitors = (params: object) =>
  CustomerApiSvc.loadVisitorList(params) as Promise<ServerResponse<Rows<CardVisitor>>>;

/** People who took the shop's card, first those who aren't known as customers yet. */
export const UnbindVipCardCustomerScreen = observer(function UnbindVipCardCustomerScreen({
  navigation,
  route,
}: ScreenProps<{ onBindSuccess?: () => void } | undefined>) {
  const [store] = useState(() => new CardListStore<CardVisitor>(visitors, { withKnown: 1 }));

  async function run(work: (consent?: string) => Promise<unknown>) {
    try {
      await withConsent((consent) => withLoading(() => work(consent)));
      Toast.success(t('operateSuccess'));
      EventBus.emit(EventTypes.SYNC_CUSTOMER);
      route.params?.onBindSuccess?.();
    } catch (error) {
      showError(error);
    }
    store.reload().catch(() => undefined);
  }

  const link = ({ id }: CardVisitor) =>
    navigation.navigate('CustomerSelection', {
      type: 'customer',
      emptyHidden: true,
      itemSelectedHandler: (customer?: CustomerItem) =>
        customer &&
        run((consent) =>
          CustomerApiSvc.relevanceVisitor({
            id,
            localCustId: customer.id,
            ...(consent && { consent }),
          }),
        ),
    });

  const add = ({ id }: CardVisitor) => run(() => CustomerApiSvc.createCustomerByVisitor({ id }));

  return (
    <CardListPage
      store={store}
      title={t('cardVisitors')}
      searchHint={t('searchByNameAndTel')}
      renderItem={({ item }) =>
        item.custId && !item.isUnnamed ? (
          <CardRow
            title={item.vxCaption?.custId || item.nickName}
            lines={[item.mobile, item.cardNo]}
            onPress={() => navigation.navigate('CustomerDetailsV2Screen', { custId: item.custId })}
          />
        ) : (
          <CardRow
            title={item.nickName}
            lines={[item.mobile, item.cardNo]}
            buttons={
              <>
                <ShapeButton title={t('linkCustomer')} onPress={() => link(item)} />
                <ShapeButton title={t('addCustomer')} onPress={() => add(item)} />
              </>
            }
          />
        )
      }
    >
      <AskedCodes />
    </CardListPage>
  );
});
