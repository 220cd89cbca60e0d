import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/i18n';
import { stores } from '../../core/stores';
import type { RechargeV2Store } from './RechargeV2Store';
import { TierGift } from './TierGift';

interface Props {
  store: RechargeV2Store;
  /** Chooses another tier. */
  onReselect?: () => void;
}

/** What a recharge brings besides its money. */
export const RechargeFields = observer(function RechargeFields({ store, onReselect }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { fixedRechangeRuleItem: tier, coupons, enableGiftCoupon } = store;
  const { curMoneyUnit, useScore } = stores.commonStore;
  const count = coupons.reduce((sum, { num }) => sum + Number(num), 0);
  return (
    <View style={styles.group}>
      {tier ? (
        <FormEditorCell
          title={`${tier.num}${curMoneyUnit}`}
          accessaryView={<TierGift tier={tier} />}
          onPress={onReselect ?? (() => undefined)}
          showSeperator
        />
      ) : null}
      <FormEditorCell
        title={t('giftMoneyShort')}
        type="num"
        needRound
        value={store.giftMoney || ''}
        placeholder="0"
        readOnly={Boolean(tier)}
        showDefaultValue
        onValueChange={(text) => store.giftMoneyChange(text)}
        showSeperator
      />
      {useScore ? (
        <FormEditorCell
          title={t('giftPoints')}
          type="num"
          value={store.giftScore || ''}
          placeholder="0"
          readOnly={Boolean(tier)}
          showDefaultValue
          onValueChange={(text) => store.giftScoreChange(text)}
          showSeperator
        />
      ) : null}
      {coupons.length ? (
        <FormSwitchCell
          title={t('giveCoupons')}
          style={styles.coupons}
          value={enableGiftCoupon}
          onValueChange={(isOn) => store.giftCouponChange(isOn)}
          subTitleView={
            enableGiftCoupon ? (
              <Text style={styles.note}>{t('givesCoupons', { count })}</Text>
            ) : undefined
          }
        />
      ) : null}
    </View>
  );
});

function getStyles(theme: Theme) {
  return StyleSheet.create({
    group: { marginTop: 10 },
    coupons: { paddingVertical: 8 },
    note: { ...texts(theme).note, marginTop: 4 },
  });
}
