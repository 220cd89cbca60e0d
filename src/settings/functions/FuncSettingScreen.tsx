import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useLearnedByLooking } from '../../components/guide/newbie/useLearnedByLooking';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import type { TextKey } from '../../core/texts/i18n';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { FuncSettingSwitchItemView } from '../FuncSettingSwitchItemView';
import { ParameterStore } from '../ParameterStore';
import { SettingPage } from '../SettingPage';
import { SettingModule } from '../SettingScope';
import { FuncSettingTabBar } from './FuncSettingTabBar';
import { funcSettings } from './funcSettings';

const TITLES: Record<SettingModule, TextKey> = {
  goods: 'goodsSettings',
  bill: 'billSettings',
  custAndProvider: 'partySettings',
  other: 'otherType',
};

const routes = Object.values(SettingModule).map((key) => ({ key, title: TITLES[key] }));

/** The switches of the business, by what they are about. */
export const FuncSettingScreen = observer(function FuncSettingScreen({
  route,
}: ScreenProps<{ module?: SettingModule; code?: string } | undefined>) {
  useLearnedByLooking('functionSettings');
  const styles = withPropsStyles(useTheme(), getStyles);
  const { module = SettingModule.goods, code: wanted } = route.params ?? {};
  const [current, setCurrent] = useState<SettingModule>(module);
  // Beside a search the page stays open for the next switch that is found.
  // biome-ignore lint/correctness/useExhaustiveDependencies: another switch leads back to its tab
  useEffect(() => setCurrent(module), [module, wanted]);
  const [store] = useState(() => new ParameterStore(funcSettings.map(({ code }) => code)));
  const shown = funcSettings.filter((item) => item.module === current);

  return (
    <SettingPage
      title={t('funcSetting')}
      source={store}
      top={
        <FuncSettingTabBar
          navigationState={{ routes, index: routes.findIndex(({ key }) => key === current) }}
          jumpTo={(key) => setCurrent(key as SettingModule)}
        />
      }
    >
      {() => (
        <>
          {shown.map(({ code, scope, title, needs }) => (
            <View key={code}>
              <FuncSettingSwitchItemView
                title={t(title)}
                code={code}
                scope={scope}
                needs={needs}
                style={code === wanted && styles.wanted}
              />
              <SeparatorLine />
            </View>
          ))}
        </>
      )}
    </SettingPage>
  );
});

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    wanted: { backgroundColor: colors.qk_quaternaryBackgroundColor },
  });
}
