import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { SectionList, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { DebouncedTouchable } from '../../../components/form/DebouncedTouchable';
import { UseGuideView } from '../../../components/guide/UseGuideView';
import { EmptyView } from '../../../components/list/EmptyView';
import { SeparatorLine } from '../../../components/list/SeparatorLine';
import { Toast } from '../../../components/popup/Toast';
import { ScreenScale } from '../../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { t } from '../../../core/texts/i18n';
import { NavigationHeaderWithRoute } from '../../../duo/NavigationHeaderWithRoute';
import { Page } from '../../../duo/Page';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import type { SaleEditorStore } from '../../sale/SaleEditorStore';
import { CouponRow } from './CouponRow';
import { CouponsSelectStore } from './CouponsSelectStore';
import type { UsableCoupon, UsedCoupon } from './UsableCoupon';

interface Params {
  store: SaleEditorStore;
  coups: { optiCoup?: UsableCoupon[]; usableCoups?: UsableCoupon[]; usedCoup?: UsedCoupon[] };
  onSelectedHandler: (coupons: UsableCoupon[]) => void;
}

/** Chooses the customer's coupons for a sale. */
export const CouponsSelectScreen = observer(function CouponsSelectScreen(
  props: ScreenProps<Params>,
) {
  const { navigation, route } = props;
  const { store: sale, coups, onSelectedHandler } = route.params;
  const styles = withPropsStyles(useTheme(), getStyles);
  const { bottom } = useSafeAreaInsets();
  const [store] = useState(() => new CouponsSelectStore(coups, sale.customer?.couponNumLimit));
  const { mostCoupons, chosenById } = store;

  function toggle(coupon: UsableCoupon) {
    if (!store.toggle(coupon)) Toast.show(t('maxCouponsPerOrder', { num: mostCoupons }));
  }

  function handleConfirm() {
    onSelectedHandler(store.chosen);
    navigation.goBack();
  }

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('canSelCoupons')} />
      {mostCoupons > 0 ? (
        <UseGuideView title={t('maxCouponsPerOrder', { num: mostCoupons })} hideIKnow />
      ) : null}
      <SectionList
        style={styles.list}
        contentContainerStyle={styles.content}
        sections={store.sections}
        extraData={chosenById.size}
        keyExtractor={({ mineId }) => String(mineId)}
        ListEmptyComponent={EmptyView}
        renderItem={({ item, section }) => (
          <CouponRow
            coupon={item}
            isChosen={chosenById.has(item.mineId)}
            onPress={section.isOpen ? () => toggle(item) : undefined}
          />
        )}
        ItemSeparatorComponent={Gap}
        renderSectionFooter={Gap}
      />
      <View style={[styles.bar, { paddingBottom: bottom }]}>
        <Text style={styles.count}>
          {t('selected')} <Text style={styles.number}>{chosenById.size}</Text>{' '}
          {t('couponsUnit', { num: chosenById.size })}
        </Text>
        <DebouncedTouchable
          style={styles.confirm}
          accessibilityRole="button"
          onPress={handleConfirm}
        >
          <Text style={styles.confirmText}>{t('confirm')}</Text>
        </DebouncedTouchable>
      </View>
    </Page>
  );
});

const Gap = () => <SeparatorLine height={10} transparent />;

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  const height = 49 * ScreenScale.heightScale();
  return StyleSheet.create({
    list: { flex: 1 },
    content: { flexGrow: 1, width: '100%', maxWidth: 720, alignSelf: 'center', padding: 12 },
    bar: {
      flexDirection: 'row',
      alignItems: 'center',
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primaryBorderColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    count: { ...text.label, flex: 1, paddingLeft: 20 },
    number: {
      fontSize: ScreenScale.fontSize(20),
      fontWeight: '600',
      color: colors.qk_primaryColor,
    },
    confirm: {
      width: 120,
      height,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: colors.qk_primaryButtonColor,
    },
    confirmText: { ...text.name, color: colors.qk_depthBgInfoColor },
  });
}
