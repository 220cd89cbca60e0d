/*
 * Shows the guide components on one scrolling page: banners, function icons, step numbers, an
 * invitation card and a shop picker. The picker is the part with state: its cells and footer read
 * a single Store and send their changes back to it, and the observer wrapper redraws the page
 * afterwards. The other parts get fixed values.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import { GuideBanner } from '../../components/guide/GuideBanner';
import { ReceiveCustFuncView } from '../../components/guide/ReceiveCustFuncView';
import { StepNumber } from '../../components/guide/StepNumber';
import { SubscribeShopCell } from '../../components/guide/SubscribeShopCell';
import { SubscribeShopFooter } from '../../components/guide/SubscribeShopFooter';
import { Store } from '../../components/guide/SubscribeShopStore';
import { UseGuideView } from '../../components/guide/UseGuideView';
import { FuncIcon } from '../../components/icons/FuncIcon';
import { Toast } from '../../components/popup/Toast';
import { GradientColors } from '../../components/theme/ThemeKit';
import { Section } from '../Section';

/**
 * Builds a store that already has its shops, so the picker has rows on the first render without a
 * request.
 */
function createShops(): Store {
  const store = new Store();
  // The ids are numbers, while the page looks the selection up with String(shop.id): shop 11 is
  // tested as "11". Testing with the bare number would not match a string entry.
  store.shops = [
    { id: 11, name: '湖滨店' },
    { id: 12, name: '滨江店' },
    { id: 13, name: '仓库' },
  ];
  return store;
}

export default observer(function Guides() {
  // The function is passed, not called, so React runs it once for the first render and the
  // selection outlives later ones.
  const [shops] = useState(createShops);
  return (
    <ScrollView contentContainerStyle={styles.page}>
      <GuideBanner title="长按货品可以批量操作" onRead={() => Toast.show('已读')} />
      <UseGuideView title="左滑单据可以删除" storageKey="gallery" />
      <Section title="FuncIcon, SetpNum" style={styles.row}>
        <FuncIcon name="shouye-maihuo" backgroundColor={GradientColors.red1} />
        <FuncIcon name="shouye-kehu" backgroundColor={GradientColors.blue} />
        <StepNumber step={1} />
        <StepNumber step={2} />
        <StepNumber step={3} />
      </Section>
      <Section title="ReceiveCustFuncView" style={styles.wide}>
        <ReceiveCustFuncView
          item={{
            code: 'invite',
            title: '邀请老客户',
            desc: '把优惠券发给三十天没有来过的客户，他们领取后到店即可使用',
          }}
        />
      </Section>
      <Section title="Shops of a subscription" style={styles.wide}>
        {shops.shops.map((shop) => (
          <SubscribeShopCell
            key={shop.id}
            item={shop}
            selected={shops.selShops.has(String(shop.id))}
            onSelectedStateChange={(item) => shops.selShopStateChange(item)}
          />
        ))}
        <SubscribeShopFooter
          isSelAll={shops.isSelAll}
          onSelAllStateChange={() => shops.selAllStateChange()}
          onConfirm={() => Toast.show(shops.shopIds || '请选择门店')}
        />
      </Section>
    </ScrollView>
  );
});

/**
 * In wide, paddingTop takes precedence over padding, which leaves 12 above the content and lets
 * the cells reach the side edges. The hidden overflow clips them to the section.
 */
const styles = StyleSheet.create({
  page: { paddingBottom: 32 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  wide: { padding: 0, paddingTop: 12, overflow: 'hidden' },
});
