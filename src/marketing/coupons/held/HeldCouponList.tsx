import { type ReactElement, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { BackToTop } from '../../../components/list/BackToTop';
import { PagedList } from '../../../components/list/PagedList';
import { SeparatorLine } from '../../../components/list/SeparatorLine';
import { t } from '../../../core/texts/i18n';
import type { HeldCoupon } from './HeldCoupon';
import type { HeldCouponListStore } from './HeldCouponListStore';

interface Props {
  store: HeldCouponListStore;
  renderItem: (info: { item: HeldCoupon }) => ReactElement;
}

/** From here on the way back is long. */
const FAR = 800;

/** A customer's coupons of one state, with a way back to the first of many. */
export function HeldCouponList({ store, renderItem }: Props) {
  const list = useRef<{ scrollToOffset(to: { offset: number }): void }>(null);
  const [isFar, setIsFar] = useState(false);
  return (
    <View style={styles.page}>
      <PagedList
        store={store}
        listRef={list}
        emptyText={t('noMoreCouponsInfo')}
        contentContainerStyle={styles.list}
        ItemSeparatorComponent={Gap}
        onScrollFunc={({ contentOffset }) => setIsFar(contentOffset.y > FAR)}
        renderItem={renderItem}
      />
      {isFar ? (
        <BackToTop
          outerStyle={styles.top}
          onPress={() => list.current?.scrollToOffset({ offset: 0 })}
        />
      ) : null}
    </View>
  );
}

const Gap = () => <SeparatorLine height={10} transparent />;

const styles = StyleSheet.create({
  page: { flex: 1 },
  list: { padding: 10 },
  top: { position: 'absolute', right: 30, bottom: 60 },
});
