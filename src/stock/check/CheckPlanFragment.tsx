import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { HistoryPage } from '../../bill/history/HistoryPage';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { GoodsPageProps } from '../../goods/list/GoodsIndexScreen';
import { addCheckBill } from './addCheckBill';
import { CheckPlanCell } from './CheckPlanCell';
import { detailOf } from './CheckPlanDetailStore';
import { CheckPlanHistoryStore } from './CheckPlanHistoryStore';
import type { CheckPlan } from './checkPlans';
import type { PlanAction } from './planActions';
import { useCheckUpdates } from './useCheckUpdates';

function openList({ filter }: NonNullable<GoodsPageProps['route']['params']> = {}) {
  const store = new CheckPlanHistoryStore();
  store.openWith({ filter });
  return store;
}

/** The shop's stock checks. */
export const CheckPlanFragment = observer(function CheckPlanFragment(props: GoodsPageProps) {
  const { navigation, route, title } = props;
  const [store] = useState(() => openList(route.params));
  useCheckUpdates(() => store.reload());
  const open = (plan: CheckPlan) =>
    navigation.navigate('CheckPlanDetailScreen', { store: detailOf(plan) });

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={title}
        navigationRightItem={PermissionSvc.hasPermission(Features.check.add) ? t('add') : undefined}
        onRightClickHandler={() => addCheckBill(navigation)}
      />
      <DuoContentSafeAreaView>
        <HistoryPage
          store={store}
          navigation={navigation}
          placeholder={t('searchByNoNameCodeRemark')}
          searchHistoryKey="checkPlan"
          autoTypes={['tenantSpu', 'billNo']}
          estimatedItemSize={78}
          onFound={open}
          renderItem={({ item }) => (
            <CheckPlanCell
              plan={item}
              onPress={() => open(item)}
              onAction={(action: PlanAction) => action.run(detailOf(item))}
            />
          )}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
});
