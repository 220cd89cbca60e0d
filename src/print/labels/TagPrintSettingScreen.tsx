import { observer } from 'mobx-react-lite';
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import {
  KeyboardAwareScrollView,
  type KeyboardAwareScrollViewRef,
} from 'react-native-keyboard-controller';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { KEYBOARD_AWARE_SCROLLVIEW_BOTTOM_OFFSET } from '../../components/form/keyboardOffset';
import { TextWithArrowView } from '../../components/form/TextWithArrowView';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { useReading } from '../../components/list/useReading';
import { AppAlert } from '../../components/popup/AppAlert';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { PromptInputDialog } from '../../components/popup/PromptInputDialog';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { type TextKey, t } from '../../core/texts/i18n';
import { fieldHint, listed } from '../../core/texts/punctuation';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { MenuTitle } from '../../duo/MenuTitle';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { PrintManager } from '../PrintManager';
import { readTagValue, type TagValueRules, tagValueText } from './readTagValue';
import { TagPrintSettingState } from './TagPrintSettingState';
import { TemplateFields, TemplateHead } from './TemplateForm';
import { editTagSettings } from './tagSettings';

interface StateProps {
  state: TagPrintSettingState;
}

const { tagPrint } = Features;
const MOST_TEMPLATES = 5;

/** How the shop's labels look. */
export const TagPrintSettingScreen = observer(function TagPrintSettingScreen(props: ScreenProps) {
  const { navigation, route } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [state] = useState(() => new TagPrintSettingState());
  const body = useRef<KeyboardAwareScrollViewRef>(null);
  const leave = useUnsavedWork({ navigation, route, hasChanges: () => state.hasChanges });
  const { settings } = state;
  const { tagTemplates, isTagTemplatesVisible } = settings;

  // Without it there is only less to choose from.
  const loadTagTemplates = () => settings.fetchTagPrintTemplates().catch(() => undefined);

  const { unread } = useReading(() => state.load());

  useEffect(editTagSettings, []);
  // biome-ignore lint/correctness/useExhaustiveDependencies: once, when the page opens
  useEffect(() => {
    loadTagTemplates();
  }, []);

  const mayDiscard = async () =>
    !state.hasChanges ||
    (await asyncConfirmAlert({ message: t('discardTemplateChanges'), showCancelBtn: true }));

  async function choose(id?: number) {
    settings.setIsTagTemplatesVisible(false);
    if (await mayDiscard()) withLoading(() => state.load(id)).catch(showError);
  }

  async function add() {
    settings.setIsTagTemplatesVisible(false);
    if (!(await asyncConfirmAlert({ message: t('addTemplateConfirm'), showCancelBtn: true })))
      return;
    if (!(await mayDiscard())) return;
    state.startNew();
    body.current?.scrollTo({ y: 0 });
  }

  async function save() {
    try {
      await withLoading(() => state.save());
      loadTagTemplates();
      const names = listed(state.fieldsWithoutRoom.map(({ title }) => t(title)));
      if (names) AppAlert.alert(t('saveSuccess'), t('labelHasNoRoom', { names }));
      else Toast.success(t('saveSuccess'));
    } catch (error) {
      showError(error);
    }
  }

  const { isLoaded } = settings;
  const canAdd = PermissionSvc.hasPermission(tagPrint.add) && tagTemplates.length < MOST_TEMPLATES;
  const canSave = PermissionSvc.hasPermission(state.id ? tagPrint.update : tagPrint.add);
  const actions = [
    ...(isLoaded && canAdd ? [{ title: t('add'), run: add }] : []),
    ...(isLoaded && canSave ? [{ title: t('save'), run: save }] : []),
  ];
  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={
          <MenuTitle
            title={t('TagPrintScreen')}
            isOpen={isTagTemplatesVisible}
            onPress={() => settings.setIsTagTemplatesVisible(!isTagTemplatesVisible)}
          />
        }
        navigationRightItems={actions.map(({ title }) => title)}
        onRightItemsClickHandler={(place) => actions[place].run()}
        onLeftClickHandler={leave}
        enableBackToHome="ask"
      />
      <DuoContentSafeAreaView>
        {isLoaded ? null : unread}
        {isLoaded ? (
          <KeyboardAwareScrollView
            bottomOffset={KEYBOARD_AWARE_SCROLLVIEW_BOTTOM_OFFSET}
            ref={body}
          >
            <TemplateHead state={state}>
              <DefaultSwitch state={state} />
            </TemplateHead>
            <TemplateFields state={state} />
            <Layout state={state} navigation={navigation} />
          </KeyboardAwareScrollView>
        ) : null}
        {isTagTemplatesVisible ? (
          <View style={styles.chooser}>
            {tagTemplates.map(({ id, name }) => (
              <View key={id}>
                <TextWithArrowView
                  textName={t('name')}
                  textValue={name}
                  itemStyle={styles.row}
                  onArrowClick={() => choose(id)}
                />
                <SeparatorLine />
              </View>
            ))}
            <TouchableOpacity
              style={styles.beside}
              accessibilityLabel={t('close')}
              onPress={() => settings.setIsTagTemplatesVisible(false)}
            />
          </View>
        ) : null}
      </DuoContentSafeAreaView>
    </Page>
  );
});

const DefaultSwitch = observer(function DefaultSwitch({ state }: StateProps) {
  async function makeDefault() {
    if (!state.hasPrintedField) {
      Toast.show(t('chooseLabelFields'));
      return;
    }
    try {
      await withLoading(() => state.makeDefault());
      if (state.id) Toast.success(t('defaultTemplateSet'));
    } catch (error) {
      showError(error);
    }
  }

  return (
    <FormSwitchCell
      title={t('defaultTemplate')}
      value={Number(state.settings.setting.get('defaultFlag')) === 1}
      editable={PermissionSvc.hasPermission(tagPrint.update)}
      onValueChange={makeDefault}
    />
  );
});

const Layout = observer(function Layout(props: StateProps & Pick<ScreenProps, 'navigation'>) {
  const { state, navigation } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const { settings } = state;
  // Where the basic settings decide, a switch here would do nothing.
  const { templateCountsLabels, tagPrintByStockNum } = PrintManager.shared();
  const isByStock = templateCountsLabels
    ? Boolean(settings.setting.get('printCountByStockNum'))
    : tagPrintByStockNum;
  return (
    <>
      <Text style={styles.section}>{t('labelNumbers')}</Text>
      <FormSwitchCell
        title={t('labelsByStock')}
        value={isByStock}
        editable={templateCountsLabels}
        hintMessage={templateCountsLabels ? undefined : t('labelsByStockElsewhere')}
        onValueChange={(flag) => settings.setValue('printCountByStockNum', flag)}
      />
      {isByStock ? null : (
        <ValueRow state={state} title="labelCount" name="printCount" mustPositive mustInteger />
      )}
      <Text style={styles.section}>{t('labelLayout')}</Text>
      <ValueRow state={state} title="marginTopMm" name="marginTop" />
      <SeparatorLine />
      <ValueRow state={state} title="marginLeftMm" name="leftSize" />
      <SeparatorLine />
      <ValueRow state={state} title="lineGapMm" name="lineMarginBottom" />
      <SeparatorLine />
      <TextWithArrowView
        textName={t('labelPrinterSettings')}
        itemStyle={styles.row}
        onArrowClick={() => navigation.navigate('TagPrintEditScreen')}
      />
      <SeparatorLine height={30} transparent />
    </>
  );
});

interface ValueProps extends StateProps, TagValueRules {
  title: TextKey;
  name: string;
}

const ValueRow = observer(function ValueRow({ state, title, name, ...rules }: ValueProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { settings } = state;
  const text = tagValueText(name, settings.setting.get(name));
  const edit = () =>
    PromptInputDialog.show({
      title: t(title),
      defaultText: text,
      hint: fieldHint(t(title)),
      keyboardType: 'numeric',
      maxLength: 6,
      findFault(typed) {
        const read = readTagValue(name, typed, rules);
        return 'problem' in read ? t(read.problem) : undefined;
      },
      onConfirm(typed) {
        const read = readTagValue(name, typed, rules);
        if ('value' in read) settings.setValue(name, read.value);
      },
    });
  return (
    <TextWithArrowView
      textName={t(title)}
      textValue={text || '0'}
      itemStyle={styles.row}
      onArrowClick={edit}
    />
  );
});

function getStyles(theme: Theme) {
  const text = texts(theme);
  const sides = {
    paddingLeft: 16,
    paddingRight: 16,
  };
  return StyleSheet.create({
    row: sides,
    section: { ...text.note, ...sides, paddingVertical: 8 },
    beside: { flex: 1 },
    chooser: { ...StyleSheet.absoluteFill, backgroundColor: '#00000080' },
  });
}
