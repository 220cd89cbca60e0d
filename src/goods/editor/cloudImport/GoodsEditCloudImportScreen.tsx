/*
 * Looks up a scanned national barcode as soon as the page opens and shows what was found, or why
 * nothing was. The lookup fills the store's parseResult, from which the page draws itself anew;
 * until a name is there, neither the goods nor the button that takes them over appear. Taking over
 * fetches the full goods through the store and passes them to the caller's onImport, while
 * scanning again leaves the page and lets the caller go on.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { ConfirmButton } from '../../../components/form/ConfirmButton';
import { EmptyView } from '../../../components/list/EmptyView';
import { KZImageView } from '../../../components/picture/KZImageView';
import { showError } from '../../../components/popup/showError';
import { withLoading } from '../../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { t } from '../../../core/texts/i18n';
import { moneyText } from '../../../core/texts/moneyText';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import { BottomSheetPage } from '../../batchAdd/BottomSheetPage';
import type { GoodsDetail } from '../GoodsDetail';
import { GoodsEditCloudImportStore } from './GoodsEditCloudImportStore';

interface Params {
  code: string;
  onImport: (goods: GoodsDetail) => Promise<void>;
  onReScan: () => void;
}

/** Shows which goods a scanned national barcode stands for, and takes them into the editor. */
export const GoodsEditCloudImportScreen = observer(function GoodsEditCloudImportScreen({
  navigation,
  route,
}: ScreenProps<Params>) {
  const { code, onImport, onReScan } = route.params;
  const styles = withPropsStyles(useTheme(), getStyles);
  // Made once, on the first render, so that later renders keep the result that was loaded; another
  // code in the params would not make a new store.
  const [store] = useState(() => new GoodsEditCloudImportStore(code));
  const [failure, setFailure] = useState('');
  const { name, brand, spec, tagPrice } = store.parseResult;

  // A failed lookup is shown in the page itself, since without a name the user is left with
  // scanning again.
  useEffect(() => {
    store.load().catch((error: Error) => setFailure(error.message));
  }, [store]);

  async function takeOver() {
    try {
      // Going back waits for both the fetch and onImport. If either fails, the page stays with its
      // goods, and the button can be pressed again.
      await withLoading(async () => onImport((await store.importGoods()).data));
      navigation.goBack();
    } catch (error) {
      showError(error);
    }
  }

  function scanAgain() {
    // The page is left before the caller is told, so that goBack doesn't close what onReScan may
    // open.
    navigation.goBack();
    onReScan();
  }

  return (
    <BottomSheetPage
      title={t('Import from the cloud store')}
      navigation={navigation}
      button={
        <View style={styles.buttons}>
          <ConfirmButton
            style={styles.button}
            isOutlined={Boolean(name)}
            text={t('scanAgain')}
            onClick={scanAgain}
          />
          {name ? (
            <ConfirmButton style={styles.button} text={t('takeOverGoods')} onClick={takeOver} />
          ) : null}
        </View>
      }
    >
      {failure ? <EmptyView desc={failure} /> : null}
      {name ? (
        <View style={styles.row}>
          <KZImageView style={styles.picture} source="" userInteractionEnabled={false} />
          <View style={styles.texts}>
            <Text style={styles.name}>{name}</Text>
            <Text style={styles.note}>{[brand, spec].filter(Boolean).join('  ')}</Text>
            <Text style={styles.note}>{code}</Text>
          </View>
          {tagPrice ? <Text style={styles.name}>{moneyText(tagPrice)}</Text> : null}
        </View>
      ) : null}
    </BottomSheetPage>
  );
});

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    row: { flexDirection: 'row', alignItems: 'center', gap: 12, padding: 16 },
    picture: { width: 70, height: 70, borderRadius: 8 },
    texts: { flex: 1, gap: 4 },
    name: text.value,
    note: text.note,
    buttons: { flexDirection: 'row', gap: 12, paddingHorizontal: 16, paddingTop: 8 },
    button: { flex: 1 },
  });
}
