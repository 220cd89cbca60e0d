import { observer } from 'mobx-react-lite';
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import {
  KeyboardAwareScrollView,
  type KeyboardAwareScrollViewRef,
} from 'react-native-keyboard-controller';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { KEYBOARD_AWARE_SCROLLVIEW_BOTTOM_OFFSET } from '../../components/form/keyboardOffset';
import { Switch } from '../../components/form/Switch';
import { TextWithArrowView } from '../../components/form/TextWithArrowView';
import { Tick } from '../../components/icons/Tick';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { UnreadView } from '../../components/list/UnreadView';
import { AppAlert } from '../../components/popup/AppAlert';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { PopupHost } from '../../components/popup/PopupHost';
import { PromptInputDialog } from '../../components/popup/PromptInputDialog';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { type TextKey, t } from '../../core/texts/i18n';
import { fieldHint, listed } from '../../core/texts/punctuation';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { MenuTitle } from '../../duo/MenuTitle';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { TagDataSource } from '../PrintSettingStore';
import { PageSizeDialog } from './PageSizeDialog';
import { readTagValue, type TagValueRules, tagValueText } from './readTagValue';
import { TagPrintSettingState } from './TagPrintSettingState';
import { editTagSettings } from './tagSettings';

interface StateProps {
  state: TagPrintSettingState;
}

const { tagPrint } = Features;
const MOST_TEMPLATES = 5;
const SECONDS = 2;
const SIZES = [
  [40, 30],
  [50, 30],
  [60, 40],
];

/** How the shop's labels look. */
export const TagPrintSettingScreen = observer(function TagPrintSettingScreen(props: ScreenProps) {
  const { navigation, route } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [state] = useState(() => new TagPrintSettingState());
  const [hasFailed, setHasFailed] = useState(false);
  const body = useRef<KeyboardAwareScrollViewRef>(null);
  const leave = useUnsavedWork({ navigation, route, hasChanges: () => state.hasChanges });
  const { settings } = state;
  const { tagTemplates, isTagTemplatesVisible } = settings;

  // Without it there is only less to choose from.
  const loadTagTemplates = () => settings.fetchTagPrintTemplates().catch(() => undefined);

  async function load(id?: number) {
    setHasFailed(false);
    try {
      await withLoading(() => state.load(id));
    } catch (error) {
      setHasFailed(true);
      showError(error);
    }
  }

  useEffect(editTagSettings, []);
  // biome-ignore lint/correctness/useExhaustiveDependencies: once, when the page opens
  useEffect(() => {
    load();
    loadTagTemplates();
  }, []);

  const mayDiscard = async () =>
    !state.hasChanges ||
    (await asyncConfirmAlert({ message: t('discardTemplateChanges'), showCancelBtn: true }));

  async function choose(id?: number) {
    settings.setIsTagTemplatesVisible(false);
    if (await mayDiscard()) await load(id);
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
    <View style={styles.page}>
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
      <DuoContentSafeAreaView style={styles.page}>
        {hasFailed && !isLoaded ? <UnreadView onRetry={() => load()} /> : null}
        {isLoaded ? (
          <KeyboardAwareScrollView
            bottomOffset={KEYBOARD_AWARE_SCROLLVIEW_BOTTOM_OFFSET}
            ref={body}
          >
            <Page state={state} />
            <Fields state={state} />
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
    </View>
  );
});

const Page = observer(function Page({ state }: StateProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { setting } = state.settings;
  const [width, high] = [Number(setting.get('width')), Number(setting.get('high'))];
  const isSize = (size: number[]) => size[0] === width && size[1] === high;
  const name = String(setting.get('name') ?? '');

  const editName = () =>
    PromptInputDialog.show({
      title: t('templateName'),
      defaultText: name,
      hint: t('templateNameHint'),
      onConfirm(text) {
        const problem = state.rename(text);
        if (problem) Toast.show(problem, SECONDS);
      },
    });

  const editSize = () =>
    PopupHost.show(
      <PageSizeDialog
        typed={state.typedSize}
        onConfirm={(...size) => state.setPageSize(...size)}
      />,
    );

  async function makeDefault() {
    if (!state.hasPrintedField) {
      Toast.show(t('chooseLabelFields'), SECONDS);
      return;
    }
    try {
      await withLoading(() => state.makeDefault());
      if (state.id) Toast.success(t('defaultTemplateSet'), SECONDS);
    } catch (error) {
      showError(error);
    }
  }

  return (
    <>
      <SeparatorLine height={10} transparent />
      <TextWithArrowView
        textName={t('templateName')}
        textValue={name}
        itemStyle={styles.row}
        onArrowClick={editName}
      />
      <FormSwitchCell
        title={t('defaultTemplate')}
        value={Number(setting.get('defaultFlag')) === 1}
        editable={PermissionSvc.hasPermission(tagPrint.update)}
        onValueChange={makeDefault}
      />
      <Text style={styles.section}>{t('labelSize')}</Text>
      {SIZES.map((size) => (
        <RadioItem
          key={size.join()}
          title={`${size.join(' × ')} mm`}
          selected={isSize(size)}
          onPress={() => state.setPageSize(size[0], size[1])}
        />
      ))}
      <RadioItem
        title={t('customSize')}
        subtitle={SIZES.some(isSize) ? '' : `${width} × ${high} mm`}
        selected={!SIZES.some(isSize)}
        onPress={editSize}
      />
    </>
  );
});

interface RadioProps {
  title: string;
  subtitle?: string;
  selected: boolean;
  onPress: () => void;
}

function RadioItem({ title, subtitle, selected, onPress }: RadioProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <TouchableOpacity
      style={styles.radio}
      role="radio"
      aria-checked={selected}
      aria-label={title}
      onPress={onPress}
    >
      <Text style={styles.value}>{title}</Text>
      <Text style={styles.subtitle}>{subtitle}</Text>
      <Tick isOn={selected} />
    </TouchableOpacity>
  );
}

const Fields = observer(function Fields({ state }: StateProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <>
      <Text style={styles.section}>{t('labelFields')}</Text>
      {[...state.settings.tagPrintDataSource.values()].map((field) => (
        <FieldRow key={field.name} state={state} field={field} />
      ))}
    </>
  );
});

interface FieldProps extends StateProps {
  field: TagDataSource;
}

const FieldRow = observer(function FieldRow({ state, field }: FieldProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { name, showName, prefix, print } = field;
  const editPrefix = () =>
    PromptInputDialog.show({
      title: t('labelPrefix', { name: showName }),
      defaultText: prefix,
      maxLength: 10,
      onConfirm: (text) => state.changeField(name, { prefix: text }),
    });
  return (
    <View style={styles.radio}>
      <Text style={styles.value}>{showName}</Text>
      {print === 1 ? (
        <TouchableOpacity style={styles.prefix} accessibilityRole="button" onPress={editPrefix}>
          <Text style={styles.prefixText}>{prefix || t('noPrefix')}</Text>
        </TouchableOpacity>
      ) : (
        <View style={styles.prefix} />
      )}
      <Switch
        value={print === 1}
        accessibilityLabel={showName}
        onValueChange={(flag) => state.changeField(name, { print: flag ? 1 : 0 })}
      />
    </View>
  );
});

const Layout = observer(function Layout(props: StateProps & Pick<ScreenProps, 'navigation'>) {
  const { state, navigation } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const { settings } = state;
  const isByStock = Boolean(settings.setting.get('printCountByStockNum'));
  return (
    <>
      <Text style={styles.section}>{t('labelNumbers')}</Text>
      <FormSwitchCell
        title={t('labelsByStock')}
        value={isByStock}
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
      onConfirm(typed) {
        const read = readTagValue(name, typed, rules);
        if ('problem' in read) Toast.show(t(read.problem));
        else settings.setValue(name, read.value);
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
  const { colors } = theme;
  const text = texts(theme);
  const sides = {
    paddingLeft: 25 * ScreenScale.marginScale(),
    paddingRight: 19 * ScreenScale.marginScale(),
  };
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.qk_primaryBackgroundColor },
    row: sides,
    section: { ...text.note, ...sides, paddingVertical: 8 },
    radio: {
      ...sides,
      minHeight: 44,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 10,
      backgroundColor: colors.qk_secondaryBackgroundColor,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primarySeparatorColor,
    },
    value: text.value,
    subtitle: { ...text.note, flex: 1 },
    prefix: { flex: 1, minHeight: 44, justifyContent: 'center', alignItems: 'flex-end' },
    prefixText: text.link,
    beside: { flex: 1 },
    chooser: { ...StyleSheet.absoluteFill, backgroundColor: '#00000080' },
  });
}
