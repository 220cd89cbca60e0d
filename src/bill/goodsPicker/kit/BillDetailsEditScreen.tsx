import { action, observable } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { endEditing } from '../../../components/form/endEditing';
import { FormEditorBaseCell1 } from '../../../components/form/FormEditorBaseCell1';
import { FormFooter } from '../../../components/form/FormFooter';
import { NumberField } from '../../../components/form/NumberField';
import { RemarkView } from '../../../components/form/RemarkView';
import { Stepper } from '../../../components/form/Stepper';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { plus } from '../../../core/numbers/DecimalMath';
import { t } from '../../../core/texts/i18n';
import { variantText } from '../../../core/texts/variantText';
import { DuoContentSafeAreaView } from '../../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../../duo/NavigationHeaderWithRoute';
import { Page } from '../../../duo/Page';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import { leaveCodesToBill } from '../../../platform/codeFreeFields';
import { useEntryPage } from '../../editorPage/useEntryPage';
import type { BillEditStore } from './BillStoreContext';

interface EditedLine {
  num: number;
  rem: string;
}

interface Params {
  editStore: BillEditStore;
  line: EditedLine & { name: string; colorName: string; sizeName: string };
  /** A line without pieces is taken off. */
  onChange: (line: EditedLine) => void;
}

/** How many of one colour and size, and a remark on it. */
export const BillDetailsEditScreen = observer(function BillDetailsEditScreen({
  navigation,
  route,
}: ScreenProps<Params>) {
  const { editStore, line, onChange } = route.params;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => observable({ num: line.num, rem: line.rem }));
  const change = action((changed: Partial<EditedLine>) => Object.assign(store, changed));

  const commit = async (num?: number) => onChange({ num: num ?? store.num, rem: store.rem });
  const close = useEntryPage({
    navigation,
    route,
    bill: editStore,
    hasEntries: () => store.num !== line.num || store.rem !== line.rem,
    commit,
  });

  function finish(num?: number) {
    endEditing();
    commit(num);
    close();
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={line.name}
        navigationRightItem={t('remove')}
        onRightClickHandler={() => finish(0)}
      />
      <DuoContentSafeAreaView>
        <View style={styles.card}>
          <Text style={styles.sku}>{variantText(line.colorName, line.sizeName)}</Text>
          <FormEditorBaseCell1 title={t('num')} showSeparator>
            <View style={styles.entry}>
              <NumberField
                title={t('num')}
                value={store.num}
                onChange={(num) => change({ num })}
                style={styles.field}
              />
              <Stepper
                title={t('num')}
                onValueChange={(step) => change({ num: Math.max(0, plus(store.num, step)) })}
              />
            </View>
          </FormEditorBaseCell1>
          <RemarkView
            value={store.rem}
            style={styles.remark}
            inputRef={leaveCodesToBill}
            onChangeText={(rem) => change({ rem })}
          />
        </View>
        <FormFooter text={t('confirm')} onPress={() => finish()} />
      </DuoContentSafeAreaView>
    </Page>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    card: { marginTop: 10, backgroundColor: colors.qk_secondaryBackgroundColor },
    sku: { ...texts(theme).value, paddingHorizontal: 16, paddingTop: 14 },
    entry: { flexDirection: 'row', alignItems: 'center', gap: 10 },
    field: { width: 80 },
    remark: { paddingHorizontal: 16 },
  });
}
