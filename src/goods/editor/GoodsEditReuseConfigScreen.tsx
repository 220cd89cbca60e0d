import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { stores } from '../../core/stores';
import { type TextKey, t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { goodsDefaults } from './goodsDefaults';
import { REUSABLE, REUSABLE_SPECS } from './reusedToday';

const TITLES: Record<(typeof REUSABLE)[number], TextKey> = {
  classId: 'class',
  orgSuppId: 'provider',
  brandId: 'brand',
  season: 'season',
  unit: 'unit',
};

/** Which properties a new style takes from the last one. */
export function GoodsEditReuseConfigScreen() {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [switches, setSwitches] = useState<Partial<Record<string, boolean>>>();
  const { spec1, spec2 } = stores.commonStore;
  const rows = [
    ...REUSABLE.map((key) => ({ key, title: t(TITLES[key]) })),
    ...REUSABLE_SPECS.map((key, index) => ({ key, title: [spec1, spec2][index].name })),
  ];

  useEffect(() => {
    goodsDefaults.reuseSwitches().then(setSwitches);
  }, []);

  function change(key: string, isOn: boolean) {
    const changed = { ...switches, [key]: isOn };
    setSwitches(changed);
    goodsDefaults.setReuseSwitches(changed);
  }

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('createRetainLastInfo')} />
      <DuoContentSafeAreaView>
        <ScrollView>
          <Text style={styles.tip}>{t('createRetainLastTip')}</Text>
          {rows.map(({ key, title }) => (
            <View key={key}>
              <FormSwitchCell
                title={title}
                editable={Boolean(switches)}
                value={Boolean(switches?.[key])}
                onValueChange={(isOn) => change(key, isOn)}
              />
              <SeparatorLine />
            </View>
          ))}
        </ScrollView>
      </DuoContentSafeAreaView>
    </Page>
  );
}

function getStyles(theme: Theme) {
  return StyleSheet.create({
    tip: { ...texts(theme).note, paddingHorizontal: 16, paddingVertical: 12 },
  });
}
