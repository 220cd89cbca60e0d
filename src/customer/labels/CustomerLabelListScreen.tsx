import { useEffect, useState } from 'react';
import { ListViewTextArrowCell } from '../../components/form/ListViewTextArrowCell';
import { PagedList } from '../../components/list/PagedList';
import { showError } from '../../components/popup/showError';
import { EventBus } from '../../core/events/EventBus';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { askForLabel } from './ChooseLabelScreen';
import { ChooseLabelStore } from './ChooseLabelStore';
import { CustomerLabelStore, LabelEvents } from './CustomerLabelStore';

/** All labels that the shop gives its customers. */
export function CustomerLabelListScreen({ navigation }: ScreenProps) {
  const [store] = useState(() => new ChooseLabelStore());
  const mayAdd = PermissionSvc.hasPermission(Features.customer.add);

  useEffect(() => {
    const reload = () => store.reload().catch(showError);
    return EventBus.on(LabelEvents.editLabelName, reload);
  }, [store]);

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('customerLabels')}
        navigationRightItem={mayAdd ? t('add') : undefined}
        onRightClickHandler={() => askForLabel(store)}
      />
      <DuoContentSafeAreaView>
        <PagedList
          store={store}
          estimatedItemSize={50}
          emptyText={t('noLabelInfo')}
          renderItem={({ item: { id, labelName } }) => (
            <ListViewTextArrowCell
              title={labelName}
              tapHandler={() =>
                navigation.navigate('EditCustomerLabelScreen', {
                  id,
                  labelName,
                  store: new CustomerLabelStore(id, labelName),
                })
              }
            />
          )}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
}
