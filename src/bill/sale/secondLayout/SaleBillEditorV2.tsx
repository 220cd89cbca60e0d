import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { TabsView } from '../../../components/filter/TabsView';
import { WaitingSign } from '../../../components/list/WaitingSign';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { Features } from '../../../core/rights/Features';
import { PermissionSvc } from '../../../core/rights/PermissionSvc';
import { t } from '../../../core/texts/i18n';
import { CustomerPortraitView } from '../../../customer/portrait/CustomerPortraitView';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import { BillEditorPage } from '../../editorPage/BillEditorPage';
import { useBillEditorPage } from '../../editorPage/useBillEditorPage';
import { ActivityPriceWarning } from '../screen/ActivityPriceWarning';
import { CustomerCell } from '../screen/CustomerCell';
import { checkAvailableThenPay, onBottomButtonClick } from '../screen/onBottomButtonClick';
import { PaidAlready } from '../screen/PaidAlready';
import { SaleBillV2Footer } from '../screen/SaleBillV2Footer';
import type { SaleEditorParams } from '../screen/SaleEditor';
import { SaleEditorHeader } from '../screen/SaleEditorHeader';
import { SaleEditorSessionV2 } from './SaleEditorSessionV2';
import { SaleGoodsPane } from './SaleGoodsPane';

/** The editor of a sale in its second layout: lines are changed where they stand. */
export const SaleBillEditorV2 = observer(function SaleBillEditorV2(
  props: ScreenProps<SaleEditorParams | undefined>,
) {
  const { navigation, route } = props;
  const [editor] = useState(() => new SaleEditorSessionV2(navigation, route));
  const leave = useBillEditorPage(editor, props);
  return (
    <BillEditorPage
      navigation={navigation}
      route={route}
      ready={editor.duoBillSceneReady}
      onOpenGoods={() => editor.goSelectGoods(true)}
      header={<SaleEditorHeader editor={editor} onBack={leave} />}
    >
      {editor.isReady ? <Bill editor={editor} /> : <WaitingSign />}
    </BillEditorPage>
  );
});

const GOODS = { key: 'GoodsList', icon: 'gengduo', iconSize: 18 } as const;
const PROFILE = { key: 'CustomerProfile', icon: 'sale_client_portrait', iconSize: 24 } as const;

const Bill = observer(function Bill({ editor }: { editor: SaleEditorSessionV2 }) {
  const { store } = editor;
  const styles = withPropsStyles(useTheme(), getStyles);
  const custId = store.customer?.id;
  // Each customer's bill begins with its goods.
  const [profileOf, setProfileOf] = useState<number>();
  if (profileOf && !custId) setProfileOf(undefined);
  const pay = store.isOrder ? checkAvailableThenPay : onBottomButtonClick;
  const hasProfile = Boolean(custId) && PermissionSvc.hasPermission(Features.customer.statistical);
  const showsProfile = hasProfile && profileOf === custId;
  return (
    <>
      <View style={styles.customer}>
        <CustomerCell editor={editor} />
        <PaidAlready store={store} />
      </View>
      {hasProfile ? (
        <TabsView
          items={[
            { ...GOODS, item: { title: t('goodsList') } },
            { ...PROFILE, item: { title: t('customerProfile') } },
          ]}
          activeItemIndex={showsProfile ? 1 : 0}
          onTabItemClick={(_index, { key }) =>
            setProfileOf(key === PROFILE.key ? custId : undefined)
          }
        />
      ) : null}
      {custId && showsProfile ? (
        <View style={styles.profile}>
          <CustomerPortraitView key={custId} custId={custId} />
        </View>
      ) : (
        <SaleGoodsPane editor={editor} />
      )}
      <ActivityPriceWarning store={store} />
      <SaleBillV2Footer
        store={store}
        onPay={() => pay(editor)}
        onAddGoods={editor.openGoodsPicker}
      />
    </>
  );
});

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    customer: { backgroundColor: colors.qk_secondaryBackgroundColor },
    profile: { flex: 1 },
  });
}
