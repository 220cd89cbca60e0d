/*
 * Edits one logistics company or enters a new one. The cells write into a copy held in a ref, and
 * saving hands that copy with a save key to the LogisticsStore from the route, which sends it and
 * reloads the list. The copy is also compared with the company as it came, to tell whether leaving
 * would lose something.
 */
import { useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { CustomKeyboardToolbar } from '../../components/form/CustomKeyboardToolbar';
import { endEditing } from '../../components/form/endEditing';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { SaveKey } from '../../core/saving/SaveKey';
import { type TextKey, t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { LogisticsProvider, LogisticsStore } from './LogisticsStore';

interface Params {
  store: LogisticsStore;
  /** Missing for a new one. */
  provider?: LogisticsProvider;
}

/**
 * Pairs a field with the key of its title. The literal types from "as const" limit the fields to
 * text ones, so a string can be assigned to form.current[field] below.
 */
const FIELDS = [
  ['name', 'name'],
  ['code', 'logisticsCode'],
  ['telephone', 'contactPhone'],
  ['remark', 'remark'],
] as const satisfies [keyof LogisticsProvider, TextKey][];

/** One of the shop's logistics companies. */
export function LogisticsProviderEditScreen({ navigation, route }: ScreenProps<Params>) {
  const { store, provider = {} } = route.params;
  // A copy, so that typing doesn't alter the company in the store's list before it is saved.
  const form = useRef<Partial<LogisticsProvider>>({ ...provider });
  const isSaved = useRef(false);
  // One key lasts as long as the form, so a second try after a failed save goes out under the same
  // one.
  const [saveKey] = useState(
    () => new SaveKey(route.params.provider ? undefined : 'logistics company'),
  );
  const [, draw] = useState(0);
  const leave = useUnsavedWork({
    navigation,
    route,
    // Compared as JSON text: a remark typed and emptied again is '' and counts as a change where
    // the company had none.
    hasChanges: () =>
      !isSaved.current && JSON.stringify(form.current) !== JSON.stringify({ ...provider }),
  });

  async function save() {
    await endEditing();
    if (!form.current.name?.trim()) {
      Toast.show(t('logisticsNameMissing'));
      return;
    }
    try {
      await withLoading(() => store.saveLogisticsProvider(form.current, saveKey));
      // Must precede goBack: the form still differs from the company, and leaving would count as
      // losing work.
      isSaved.current = true;
      navigation.goBack();
    } catch (error) {
      showError(error);
    }
  }

  return (
    <DuoContentSafeAreaView>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('editLogisticsCompany')}
        statusBarStyle="dark-content"
        onLeftClickHandler={leave}
      />
      <Page>
        {FIELDS.map(([field, title]) => (
          <FormEditorCell
            key={field}
            title={t(title)}
            value={form.current[field]}
            showSeparator
            onValueChange={(value) => {
              form.current[field] = String(value);
              // Writing to a ref draws nothing; the new count does.
              draw((count) => count + 1);
            }}
          />
        ))}
      </Page>
      <View style={styles.bar}>
        <ConfirmButton text={t('save')} onPress={save} />
      </View>
      <CustomKeyboardToolbar />
    </DuoContentSafeAreaView>
  );
}

const styles = StyleSheet.create({
  bar: { padding: 14 },
});
