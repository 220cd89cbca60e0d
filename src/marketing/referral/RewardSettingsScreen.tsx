import { observer } from 'mobx-react-lite';
import { useCallback, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { FormFooter } from '../../components/form/FormFooter';
import { RadioList } from '../../components/picker/RadioList';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { Coupon } from '../coupons/Coupon';
import type { CouponChoice } from '../coupons/choosing/CommonSelectCouponsStore';
import { RulePage } from '../coupons/plans/RulePage';
import { useSaveAndClose } from '../useSaveAndClose';
import { RewardCard } from './RewardCard';
import { type RewardSettingItem, RewardSettingsStore } from './RewardSettingsStore';
import { REWARD_PRECISION_MODE_OPTIONS } from './rewardOptions';

/** What customers get who bring others. */
export const RewardSettingsScreen = observer(function RewardSettingsScreen(props: ScreenProps) {
  const { navigation, route } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new RewardSettingsStore());
  const load = useCallback(() => store.load(), [store]);

  const save = useSaveAndClose(navigation, () => store.save());

  function chooseCoupons(item: RewardSettingItem) {
    const selected = item.coupon.map(({ couponId: id, subTitle, num, ...terms }) => ({
      num,
      coupons: { ...terms, id, title: subTitle } as Coupon,
    }));
    navigation.navigate('CommonSelectCouponsScreen', {
      selected,
      onConfirm: (choice: CouponChoice[]) => store.chooseCoupons(item, choice),
    });
  }

  return (
    <RulePage
      {...{ navigation, route, store, load }}
      title={t('rewardSettings')}
      footer={<FormFooter text={t('save')} onClick={save} />}
    >
      {store.rewardSettingsData.map((item) => (
        <RewardCard key={item.key} {...{ store, item, chooseCoupons }} />
      ))}
      <Text style={styles.heading}>
        {t('rewardRoundRuleTitle')} <Text style={styles.note}>{t('rewardRoundRuleSubTitle')}</Text>
      </Text>
      <RadioList
        value={store.roundMode}
        itemStyle={styles.option}
        onValueChanged={(_index, mode) => store.setRoundMode(mode)}
      >
        {REWARD_PRECISION_MODE_OPTIONS().map(({ key, title, subTitle }) => (
          <View key={key} style={styles.texts}>
            <Text style={styles.title}>{title}</Text>
            {subTitle ? <Text style={styles.note}>{subTitle}</Text> : null}
          </View>
        ))}
      </RadioList>
    </RulePage>
  );
});

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    heading: { ...text.label, paddingHorizontal: 20, paddingVertical: 10 },
    note: text.note,
    option: {
      minHeight: 56,
      paddingHorizontal: 20,
      backgroundColor: theme.colors.qk_secondaryBackgroundColor,
    },
    texts: { gap: 4 },
    title: text.body,
  });
}
