/*
 * Lets the shop edit its description of itself in one ConfigStore. The fields show the store's
 * config and write back through updateProps, and saving hands the whole of it to submit before the
 * page closes. SettingPage gets the store as its source and draws the fields through a function.
 * Without the right to change settings the same fields are shown, but locked, with neither tips
 * nor a save action.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { RemarkView } from '../../components/form/RemarkView';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { useTheme } from '../../components/theme/ThemeKit';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { SettingPage } from '../../settings/SettingPage';
import { ConfigStore } from './ConfigStore';
import { groundColors } from './chatColors';
import { RangeView } from './RangeView';
import { TipsView } from './TipsView';

/**
 * Holds for each of the four text rows below; the ranges and the remark aren't given it.
 */
const MOST_LETTERS = 60;

/**
 * The rows appear in this order. The const assertion keeps the keys as literal types, so that they
 * can index the config and be passed to updateProps.
 */
const ROWS = [
  { key: 'style', title: 'aiSelfStyle', example: 'aiSelfStyleExample' },
  { key: 'goods', title: 'aiSelfGoods', example: 'aiSelfGoodsExample' },
  { key: 'customers', title: 'aiSelfCustomers', example: 'aiSelfCustomersExample' },
  { key: 'tone', title: 'aiSelfTone', example: 'aiSelfToneExample' },
] as const;

/** What the shop says about itself, so that the texts suit it. */
export const ConfigScreen = observer(function ConfigScreen({ navigation, route }: ScreenProps) {
  const theme = useTheme();
  // Kept in state so that a redraw doesn't throw away what has been typed.
  const [store] = useState(() => new ConfigStore());
  // Passed as a function, so the answer is the one at the moment of asking and not the one of the
  // last render.
  const leave = useUnsavedWork({ navigation, route, hasChanges: () => store.hasChanges });
  // Reading config here, in the observer itself, makes each edit redraw the page with a new
  // function for its fields. updateProps is an arrow function of the store and keeps its this when
  // taken out.
  const { config, updateProps } = store;
  // One right decides about everything on the page: the fields, the tips and saving.
  const mayEdit = PermissionSvc.hasPermission(Features.funcSetting.setting);

  async function save() {
    try {
      // Throws without sending when the config was never read or a range is reversed. Success is
      // then not announced and the page stays open with what was typed.
      await withLoading(() => store.submit());
      Toast.success(t('saveSuccess'));
      navigation.goBack();
    } catch (error) {
      showError(error);
    }
  }

  // Both ranges pass their ends on as the texts that were typed. Their order is checked on saving,
  // so that an end may be too low or too high while it is still being typed.
  return (
    <SettingPage
      title={t('aiTextConfig')}
      source={store}
      ground={<LinearGradient colors={groundColors(theme)} style={StyleSheet.absoluteFill} />}
      top={mayEdit ? <TipsView /> : undefined}
      onSave={mayEdit ? save : undefined}
      onBack={leave}
    >
      {() => (
        <>
          {ROWS.map(({ key, title, example }) => (
            <FormEditorCell
              key={key}
              title={t(title)}
              placeholder={t(example)}
              value={config[key]}
              maxLength={MOST_LETTERS}
              editable={mayEdit}
              onValueChange={(text) => updateProps(key, text)}
            />
          ))}
          <RangeView
            editable={mayEdit}
            title={t('aiSelfAges')}
            unit={t('aiSelfYears')}
            min={config.minAge}
            max={config.maxAge}
            onChangeMin={(text) => updateProps('minAge', text)}
            onChangeMax={(text) => updateProps('maxAge', text)}
          />
          <RangeView
            editable={mayEdit}
            title={t('aiSelfPrices')}
            unit={stores.commonStore.curMoneySymbol}
            min={config.minPrice}
            max={config.maxPrice}
            onChangeMin={(text) => updateProps('minPrice', text)}
            onChangeMax={(text) => updateProps('maxPrice', text)}
          />
          <RemarkView
            editable={mayEdit}
            value={config.rem}
            placeholder={t('aiSelfRemark')}
            onChangeText={(text) => updateProps('rem', text)}
          />
        </>
      )}
    </SettingPage>
  );
});
