import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { EmptyView } from '../../components/list/EmptyView';
import { RefreshableList } from '../../components/list/RefreshableList';
import { RefreshState } from '../../components/list/RefreshState';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { SwipeRow } from '../../components/list/SwipeRow';
import { UnreadView } from '../../components/list/UnreadView';
import { PersonRow } from '../../components/picker/PersonRow';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { type MallOperator, OperatorStore } from './OperatorStore';

/** The people who serve the online mall; a tap or a swipe takes one off the list. */
export const MallOperatorScreen = observer(function MallOperatorScreen({
  navigation,
}: ScreenProps) {
  const [store] = useState(() => new OperatorStore());
  useEffect(() => {
    store.loadAllOperator();
  }, [store]);
  const mayChange = () => PermissionSvc.hasPermissionAndShowMessage(Features.funcSetting.setting);

  async function remove({ id, name }: MallOperator) {
    if (!mayChange()) return;
    const message = t('removeMallOperator', { name: name ?? '' });
    if (await asyncConfirmAlert({ message })) await store.deleteStaff(id);
  }

  const retry = () => store.loadAllOperator();
  const emptiness = store.failure ? (
    <UnreadView error={store.failure} onRetry={retry} />
  ) : (
    EmptyView
  );
  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('mallOperators')}
        navigationRightItem={t('add')}
        onRightClickHandler={() => {
          if (mayChange()) navigation.navigate('MallStaffChooseScreen', { store });
        }}
      />
      <DuoContentSafeAreaView>
        <RefreshableList
          data={store.validOperatorList}
          estimatedItemSize={60}
          keyExtractor={({ id }: MallOperator) => String(id)}
          refreshState={store.refreshing ? RefreshState.HeaderRefreshing : RefreshState.Idle}
          onHeaderRefresh={retry}
          ItemSeparatorComponent={SeparatorLine}
          ListEmptyComponent={emptiness}
          renderItem={({ item }: { item: MallOperator }) => (
            <SwipeRow
              rightActions={[
                {
                  text: t('remove'),
                  onPress: () => remove(item),
                },
              ]}
            >
              <PersonRow
                name={item.name ?? ''}
                description={item.mobile}
                onPress={() => remove(item)}
              />
            </SwipeRow>
          )}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
});
