import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { PagedList } from '../../../components/list/PagedList';
import { SeparatorLine } from '../../../components/list/SeparatorLine';
import { SlideModal } from '../../../components/picker/SlideModal';
import { t } from '../../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../../duo/NavigationHeaderWithRoute';
import { Page } from '../../../duo/Page';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import { CommonSelectCouponsStore, type CouponChoice } from './CommonSelectCouponsStore';
import { CouponsItemCell } from './CouponsItemCell';
import { SelectedCouponsBar } from './SelectedCouponsBar';
import { SelectedCouponsSheet } from './SelectedCouponsSheet';

interface Params {
  selected?: CouponChoice[];
  onConfirm: (choice: CouponChoice[]) => void;
}

/** Chooses coupons, and how many of each somebody gets. */
export const CommonSelectCouponsScreen = observer(function CommonSelectCouponsScreen(
  props: ScreenProps<Params>,
) {
  const { navigation, route } = props;
  const { selected, onConfirm } = route.params;
  const [store] = useState(() => new CommonSelectCouponsStore(selected));

  const showSelected = () =>
    SlideModal.show(<SelectedCouponsSheet store={store} />, { slideModalType: 'bottom' });

  function confirm() {
    onConfirm(store.choice);
    navigation.goBack();
  }

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('chooseCoupons')} />
      <DuoContentSafeAreaView>
        <PagedList
          store={store}
          contentContainerStyle={styles.list}
          ItemSeparatorComponent={Gap}
          renderItem={({ item }) => <CouponsItemCell store={store} coupon={item} />}
        />
        <SelectedCouponsBar
          selectedNum={store.selectedNum}
          onShowSelected={showSelected}
          onConfirm={confirm}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
});

const Gap = () => <SeparatorLine height={10} transparent />;

const styles = StyleSheet.create({
  list: { padding: 10 },
});
