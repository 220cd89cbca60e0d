import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { FormFooter } from '../../components/form/FormFooter';
import { useReading } from '../../components/list/useReading';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { GoodsApi } from '../GoodsApi';
import { SpecChip } from './ColorSizeGroupCell';
import { type ChosenSpec, ColorSizeStore } from './ColorSizeStore';
import { type SpecKind, specKinds } from './specKinds';

interface Params {
  mode: SpecKind;
  /** The colours or sizes that the goods have. */
  data?: ChosenSpec[];
  goodsId: number | string;
  saveCallBack: (chosen: ChosenSpec[]) => void;
}

/** Adds colours or sizes to goods of the chain. What the goods have stays: other shops sell it. */
export const ColorSizePickScreen = observer(function ColorSizePickScreen(
  props: ScreenProps<Params>,
) {
  const { navigation, route } = props;
  const { mode, data = [], goodsId, saveCallBack } = route.params;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => {
    const created = new ColorSizeStore(mode);
    created.setSelects(data);
    return created;
  });
  // Until the goods are there, all that they are shown with counts as theirs.
  const [kept, setKept] = useState(() => new Set(data.map(({ codeValue }) => String(codeValue))));

  const { unread } = useReading(() => store.load().then(store.sync));

  useEffect(() => {
    const jsonParam = { tenantSpuIds: goodsId, flags: '0,1', searchSum: 0 };
    GoodsApi.loadGoods({ jsonParam }).then(({ data: found }) => {
      const goods = found.rows?.[0];
      const codes = mode === 'color' ? goods?.colorIds : goods?.sizeIds;
      if (goods) setKept(new Set(String(codes).split(',')));
    }, showError);
  }, [goodsId, mode]);

  function press(entry: ChosenSpec) {
    if (kept.has(String(entry.codeValue))) Toast.show(t('chainSpecStays'));
    else store.toggleSelect(entry);
  }

  function save() {
    saveCallBack(store.orderedSelects);
    navigation.goBack();
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={stores.commonStore[specKinds[mode].dimension].name}
      />
      <DuoContentSafeAreaView>
        <ScrollView contentContainerStyle={styles.panel}>
          <Text style={styles.note}>{t('chainSpecStays')}</Text>
          {store.isLoaded ? null : unread}
          <View style={styles.chips}>
            {store.listOriginal
              .flatMap(({ color }) => color)
              .filter((entry) => entry.enabled || store.isSelected(entry))
              .map((entry) => (
                <SpecChip
                  key={entry.key}
                  entry={entry}
                  isSelected={store.isSelected(entry)}
                  onPress={() => press(entry)}
                />
              ))}
          </View>
        </ScrollView>
        <FormFooter title={t('save')} onPress={save} />
      </DuoContentSafeAreaView>
    </Page>
  );
});

function getStyles(theme: Theme) {
  return StyleSheet.create({
    panel: { padding: 16, gap: 12 },
    note: texts(theme).note,
    chips: { flexDirection: 'row', flexWrap: 'wrap', gap: 10 },
  });
}
