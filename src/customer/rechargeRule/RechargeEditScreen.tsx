import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { CustomKeyboardToolbar } from '../../components/form/CustomKeyboardToolbar';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { endEditing } from '../../components/form/endEditing';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { FormFooter } from '../../components/form/FormFooter';
import { FormRadioCell } from '../../components/form/FormRadioCell';
import { FormScroll } from '../../components/form/FormScroll';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { Touchable } from '../../components/form/Touchable';
import { openHelpDoc } from '../../components/guide/openHelpDoc';
import { useReading } from '../../components/list/useReading';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { hasMakerPages } from '../../core/market/hasMakerPages';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { RechargeRuleEditStore } from './RechargeRuleEditStore';
import { RechargeType, RoundType } from './RechargeType';
import type { TierField, TierTexts } from './tierFault';

/** Changes what the shop adds to recharges. */
export const RechargeEditScreen = observer(function RechargeEditScreen(props: ScreenProps) {
  const { navigation } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new RechargeRuleEditStore());
  const leave = useUnsavedWork({ ...props, hasChanges: () => store.isTouched });

  const { unread } = useReading(() => store.setup());

  async function save() {
    endEditing();
    try {
      await withLoading(() => store.saveRule());
      Toast.success(t('saveSuccess'));
      navigation.goBack();
    } catch (error) {
      showError(error);
    }
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('editRechargeRule')}
        onLeftClickHandler={leave}
      />
      {store.isLoaded ? null : unread}
      {store.isLoaded ? (
        <DuoContentSafeAreaView>
          <FormScroll>
            <FormSwitchCell
              title={t('fixedTierRechargeTitle')}
              value={store.fixedMoney}
              onValueChange={(isOn) => store.updateFixedMoney(isOn)}
              subTitle={
                hasMakerPages() && (
                  <Text
                    style={styles.example}
                    accessibilityRole="link"
                    onPress={() => openHelpDoc('fixedRecharge')}
                  >
                    {t('fixedTierRechargeExample')}
                  </Text>
                )
              }
            />
            <FormRadioCell
              title={t('giftMethod')}
              selectedItem={store.rechargeType}
              options={[
                { key: RechargeType.Fixed, title: t('fixedAmount') },
                { key: RechargeType.Scale, title: t('scaleGift') },
              ]}
              onValueChanged={(type) => store.changeRechargeType(type)}
            />
            {store.rechargeType === RechargeType.Scale ? (
              <FormRadioCell
                title={t('roundWay')}
                selectedItem={store.roundType}
                options={[
                  { key: RoundType.ROUND_HALF_UP as string, title: t('roundHalfUp') },
                  { key: RoundType.ROUND_DOWN as string, title: t('roundDown') },
                  { key: RoundType.ROUND_UP as string, title: t('roundUp') },
                ]}
                onValueChanged={(type) => store.setRoundType(type)}
              />
            ) : null}
            <Text style={styles.tip}>{t('rechargeGiftRuleTip')}</Text>
            {store.ruleItems.map(({ rechargeId }, index) => (
              <Tier key={rechargeId} store={store} index={index} />
            ))}
            {store.canAddMore ? (
              <DebouncedTouchable
                style={styles.add}
                accessibilityRole="button"
                onPress={() => store.addEmptyRule()}
              >
                <Text style={styles.addText}>
                  {t(store.ruleItems.length ? 'addNextRule' : 'addNewRule')}
                </Text>
              </DebouncedTouchable>
            ) : null}
          </FormScroll>
          <FormFooter text={t('save')} onClick={save} />
          <CustomKeyboardToolbar />
        </DuoContentSafeAreaView>
      ) : null}
    </Page>
  );
});

interface TierProps {
  store: RechargeRuleEditStore;
  index: number;
}

const Tier = observer(function Tier({ store, index }: TierProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const tier = store.ruleItems[index];
  const { curMoneyUnit, useScore } = stores.commonStore;
  const isShare = store.rechargeType === RechargeType.Scale;
  const [typed, setTyped] = useState<Partial<TierTexts>>();

  function change(text: string, field: TierField) {
    setTyped(undefined);
    return store.ruleTextChange(text, index, field);
  }

  return (
    <View style={styles.tier}>
      <View style={styles.head}>
        <Text style={styles.name}>{`${t('rule')} ${index + 1}`}</Text>
        <Touchable
          hitSlop={10}
          accessibilityRole="button"
          onPress={() => store.removeRechargeRuleItem(index)}
        >
          <Text style={styles.remove}>{t('delete')}</Text>
        </Touchable>
      </View>
      <FormEditorCell
        title={t('rechargeReaches')}
        type="num"
        value={tier.rechargeMoney}
        placeholder={tier.rechargeMoneyWM || t('inputMoney')}
        isWrong={Boolean(tier.rechargeMoneyWM)}
        showErrorToast={false}
        valSubfix={curMoneyUnit}
        onType={(rechargeMoney) => setTyped({ rechargeMoney })}
        onValueChange={(text) => change(text, 'rechargeMoney')}
        showSeparator
      />
      <FormEditorCell
        title={t(isShare ? 'sendScale' : 'giftMoneyShort')}
        type="num"
        value={tier.rewardMoney}
        placeholder={tier.rewardMoneyWM || (isShare ? '0%' : '0')}
        isWrong={Boolean(tier.rewardMoneyWM)}
        showErrorToast={false}
        valSubfix={store.giftUnit({ ...tier, ...typed })}
        onType={(rewardMoney) => setTyped({ rewardMoney })}
        onValueChange={(text) => change(text, 'rewardMoney')}
        showSeparator
      />
      {useScore ? (
        <FormEditorCell
          title={t('giftPoints')}
          type="num"
          onlyInteger
          negativeEnable={false}
          value={tier.score}
          placeholder="0"
          onValueChange={(text) => store.setScore(index, text)}
        />
      ) : null}
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    example: { ...text.note, marginLeft: 8, color: colors.qk_primaryColor },
    tip: { ...text.note, paddingHorizontal: 20, paddingVertical: 10 },
    tier: { marginBottom: 10 },
    head: {
      height: 40,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      paddingHorizontal: 20,
    },
    name: text.heading,
    remove: { ...text.body, color: colors.qk_redColor },
    add: { height: 48, alignItems: 'center', justifyContent: 'center' },
    addText: text.link,
  });
}
