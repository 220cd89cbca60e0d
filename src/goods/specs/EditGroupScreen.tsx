import { observer } from 'mobx-react-lite';
import { useRef, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { CustomKeyboardToolbar } from '../../components/form/CustomKeyboardToolbar';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { FormFooter } from '../../components/form/FormFooter';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { SortableList } from '../../components/list/SortableList';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { useLayout } from '../../components/theme/DuoMeasuredLayout';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { longestName } from '../../core/texts/longestName';
import { fieldHint } from '../../core/texts/punctuation';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { ColorSizeGroupCell, entriesShown, ShowType, SpecChip } from './ColorSizeGroupCell';
import { ColorSizeStore, type SpecGroup } from './ColorSizeStore';
import { type SpecKind, specText } from './specKinds';

interface Props extends ScreenProps<{ group: SpecGroup }> {
  kind: SpecKind;
}

const CHIP_WIDTH = 110;

/** The name and place of a group of colours or sizes, and the order of its entries. */
export const EditGroupScreen = observer(function EditGroupScreen({
  navigation,
  route,
  kind,
}: Props) {
  const { group } = route.params;
  const styles = withPropsStyles(useTheme(), getStyles);
  const { width } = useLayout();
  const [store] = useState(() => new ColorSizeStore(kind));
  const [isInUse, setIsInUse] = useState(group.enabled);
  const [form, setForm] = useState({
    name: group.group,
    showOrder: String(group.showOrder),
    entries: entriesShown(group, ShowType.inUse),
  });
  // The last field is taken over by the very tap that saves.
  const current = useRef(form);
  const saved = useRef(form);
  const leave = useUnsavedWork({
    navigation,
    route,
    hasChanges: () => current.current !== saved.current,
  });
  const stopped = { ...group, group: specText(kind, 'stopped'), enabled: true };

  function change(fields: Partial<typeof form>) {
    current.current = { ...current.current, ...fields };
    setForm(current.current);
  }

  async function save() {
    const { name, showOrder, entries } = current.current;
    if (!name.trim()) {
      Toast.show(t('addCheckTips'));
      return;
    }
    const { key: id, typeId } = group;
    try {
      await withLoading(async () => {
        await store.save({ id, typeId, codeName: name, showOrder: Number(showOrder) || 0 });
        if (entries !== saved.current.entries) await store.saveOrder(entries);
      });
      saved.current = current.current;
      Toast.success(t('saveSuccess'));
      navigation.goBack();
    } catch (error) {
      showError(error);
    }
  }

  async function changeUseState(result: boolean) {
    setIsInUse(result);
    try {
      await withLoading(() => store.changeUseState(group.key, result));
      Toast.success(t(result ? 'openSuccess' : 'stopSuccess'));
    } catch (error) {
      setIsInUse(!result);
      showError(error);
    }
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={specText(kind, 'title')}
        onLeftClickHandler={leave}
        enableBackToHome="ask"
      />
      <DuoContentSafeAreaView>
        <SortableList
          items={form.entries}
          itemKey={({ key }) => String(key)}
          columns={Math.max(2, Math.floor(width / CHIP_WIDTH))}
          gap={10}
          inset={16}
          renderItem={(entry) => <SpecChip entry={entry} />}
          onSort={(entries) => change({ entries })}
          header={
            <View style={styles.form}>
              <FormEditorCell
                required
                title={t('name')}
                placeholder={fieldHint(t('name'))}
                maxLength={longestName(8)}
                value={form.name}
                onValueChange={(name) => change({ name })}
              />
              <FormEditorCell
                type="num"
                onlyInteger
                title={t('showOrder')}
                value={form.showOrder}
                onValueChange={(showOrder) => change({ showOrder })}
              />
              <FormSwitchCell
                title={t('isStartUse')}
                value={isInUse}
                onValueChange={changeUseState}
              />
              <Text style={styles.heading}>
                {specText(kind, 'inUse')}
                {form.entries.length > 1 ? (
                  <Text style={styles.note}>{`  ${t('longPressDragForSort')}`}</Text>
                ) : null}
              </Text>
            </View>
          }
          footer={
            entriesShown(group, ShowType.stopped).length ? (
              <View style={styles.stopped}>
                <ColorSizeGroupCell item={stopped} showType={ShowType.stopped} />
              </View>
            ) : null
          }
        />
        <FormFooter title={t('save')} onPress={save} />
        <CustomKeyboardToolbar />
      </DuoContentSafeAreaView>
    </Page>
  );
});

function getStyles(theme: Theme) {
  return StyleSheet.create({
    form: { marginTop: 10 },
    heading: { ...texts(theme).value, paddingHorizontal: 16, paddingVertical: 12 },
    note: texts(theme).note,
    stopped: { marginTop: 20 },
  });
}
