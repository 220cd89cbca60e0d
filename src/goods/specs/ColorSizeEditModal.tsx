/*
 * Shows the form that adds or changes one colour or size in a popup. What is typed goes straight
 * into the store, which checks it and tells by canSave whether Save may be tapped; the form closes
 * only after the store has saved without an error. The switch for use goes past the store to the
 * list and takes effect at once. The popup remembers whether the form was left by its own ways,
 * and otherwise has the store keep what was typed.
 */
import { observer } from 'mobx-react-lite';
import { type ReactNode, useContext, useRef, useState } from 'react';
import {
  Pressable,
  StyleSheet,
  Text,
  TextInput,
  type TextInputProps,
  useWindowDimensions,
  View,
} from 'react-native';
import { NumberInput } from '../../components/form/NumberInput';
import { plainField } from '../../components/form/plainField';
import { Switch } from '../../components/form/Switch';
import { IconFont } from '../../components/icons/IconFont';
import { BackPress } from '../../components/popup/BackPress';
import { PopupContext } from '../../components/popup/ModalContainer';
import { ModalDropdown } from '../../components/popup/ModalDropdown';
import { PopupHost } from '../../components/popup/PopupHost';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { stores } from '../../core/stores';
import { type TextKey, t } from '../../core/texts/i18n';
import { longestName } from '../../core/texts/longestName';
import type { ColorSizeEditStore } from './ColorSizeEditStore';
import { specKinds } from './specKinds';

interface Props {
  store: ColorSizeEditStore;
  /**
   * Has to be called before the popup is hidden, as that is when the answer is looked at.
   */
  onAnswered: () => void;
}

/**
 * As an observer the form draws itself again when the store's name, errors or canSave change; it
 * has no copy of the typed text.
 */
const SpecForm = observer(function SpecForm({ store, onAnswered }: Props) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const popup = useContext(PopupContext);
  const { height } = useWindowDimensions();
  // A ref changes at once, while state would wait for the next render: a second quick tap on Save
  // already sees it.
  const isSaving = useRef(false);
  // Stands here and not in the store, because it isn't part of what Save sends. A new entry has no
  // switch, so the fallback true isn't shown.
  const [isInUse, setIsInUse] = useState(store.originalItem?.enabled ?? true);
  // The store binds its methods, so the fields below can take checkName or setOrderCode as they
  // are, without a wrapper.
  const { list, originalItem, isNew, canSave } = store;
  const spec = stores.commonStore[specKinds[list.kind].dimension].name;
  // The dropdown answers with an index into this list, so its options must keep the same order and
  // length.
  const groups = list.listOriginal;
  // Undefined if no group has this code value; the dropdown then shows no name.
  const group = groups.find(({ codeValue }) => codeValue === store.parentId);

  // The way out for Cancel, the back press and a finished save. The answer is noted first, so that
  // the popup finds it when it is hidden and keeps nothing.
  function close() {
    onAnswered();
    popup.close();
  }

  async function save() {
    if (isSaving.current) return;
    isSaving.current = true;
    try {
      // A rejected save skips close(), so the form stays open with all that was typed and the user
      // can try again.
      await withLoading(() => store.save());
      close();
    } catch (error) {
      showError(error);
    } finally {
      // Runs after a failure too; without it Save would do nothing after the first error.
      isSaving.current = false;
    }
  }

  // Moves the switch before the server has answered and moves it back if the call fails. Cancel
  // doesn't undo a change that went through.
  async function changeUseState(result: boolean) {
    setIsInUse(result);
    try {
      // The switch is drawn only for an existing entry, so the 0 merely satisfies the type of a
      // missing originalItem.
      await withLoading(() => list.changeUseState(originalItem?.key ?? 0, result));
      Toast.success(t(result ? 'openSuccess' : 'stopSuccess'));
    } catch (error) {
      setIsInUse(!result);
      showError(error);
    }
  }

  // The space below the box follows the window: a height of 800 gives 160.
  return (
    <View style={[styles.box, { marginBottom: height * 0.2 }]}>
      <BackPress onBack={close} />
      <Text style={styles.title}>{t(isNew ? 'addSpec' : 'editSpec', { name: spec })}</Text>
      <InputTitleWrapper title={t('name')}>
        <Field
          autoFocus
          accessibilityLabel={t('name')}
          value={store.name}
          maxLength={longestName(20)}
          onChangeText={store.checkName}
        />
      </InputTitleWrapper>
      <Fault text={store.nameError} />
      <InputTitleWrapper title={t('specCode')}>
        <Field
          accessibilityLabel={t('specCode')}
          value={store.bizCode}
          maxLength={10}
          onChangeText={store.checkBizCode}
        />
      </InputTitleWrapper>
      <Fault text={store.bizCodeError} />
      <InputTitleWrapper title={t('specGroup')}>
        <ModalDropdown
          style={styles.field}
          options={groups.map((option) => option.group)}
          onSelect={(index) => store.setParentId(groups[index].codeValue)}
        >
          <View style={styles.choice}>
            <Text style={styles.text} numberOfLines={1}>
              {group?.group}
            </Text>
            <IconFont name="ic_arrow_10_down" size={9} color="#999999" />
          </View>
        </ModalDropdown>
      </InputTitleWrapper>
      <InputTitleWrapper title={t('showOrder')}>
        <NumberInput
          style={[styles.text, styles.field]}
          accessibilityLabel={t('showOrder')}
          value={store.orderCode}
          maxLength={4}
          keyboardType="number-pad"
          selectionColor={colors.qk_primaryColor}
          onChangeText={store.setOrderCode}
        />
      </InputTitleWrapper>
      {isNew ? null : (
        <InputTitleWrapper title={t('isStartUse')}>
          <Switch
            value={isInUse}
            accessibilityLabel={t('isStartUse')}
            onValueChange={changeUseState}
          />
        </InputTitleWrapper>
      )}
      <View style={styles.buttons}>
        <Pressable role="button" style={styles.button} onPress={close}>
          <Text style={styles.cancel}>{t('cancel')}</Text>
        </Pressable>
        <View style={styles.divider} />
        <Pressable role="button" style={styles.button} disabled={!canSave} onPress={save}>
          <Text style={[styles.confirm, !canSave && styles.disabled]}>{t('save')}</Text>
        </Pressable>
      </View>
    </View>
  );
});

/**
 * One row of the form: the title with a colon on the left, the given control on the right. The row
 * sets no width for the control, so that has to bring its own, as styles.field does.
 */
export function InputTitleWrapper({ title, children }: { title: string; children: ReactNode }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.row}>
      <Text style={styles.label}>{title + t('colon')}</Text>
      {children}
    </View>
  );
}

/**
 * The given props come first, so the style, autoCorrect and selection colour set here win over any
 * that a caller passes.
 */
function Field(props: TextInputProps) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <TextInput
      {...props}
      style={[styles.text, styles.field]}
      autoCorrect={false}
      selectionColor={colors.qk_primaryColor}
    />
  );
}

/**
 * Takes the key of a text and translates it while drawing. Without a fault it gives null, so no
 * empty line stands below the field.
 */
function Fault({ text }: { text?: TextKey }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return text ? <Text style={styles.fault}>{t(text)}</Text> : null;
}

export const ColorSizeEditModal = {
  /** Adds a colour or size, or changes one. A tap beside the form keeps what was typed. */
  show(store: ColorSizeEditStore) {
    // Belongs to this one popup: each call of show starts with a fresh flag.
    let isAnswered = false;
    const onAnswered = () => {
      isAnswered = true;
    };
    PopupHost.show(<SpecForm store={store} onAnswered={onAnswered} />, {
      maskClosable: true,
      // Comes after every way of closing, so the flag has to tell them apart. After a tap beside
      // the form the store keeps the input, and takes it up again when the same entry, or a new
      // one in the same group, is opened in the same session.
      onModalDidHidden: () => {
        if (!isAnswered) store.keep();
      },
    });
  },
};

function getStyles(theme: Theme) {
  const { colors } = theme;
  const line = StyleSheet.hairlineWidth;
  // Shared by both buttons: Cancel replaces the colour, and Save does so only while it is
  // disabled, through the later style in its list.
  const caption = { ...texts(theme).name, color: colors.qk_popBlue };
  return StyleSheet.create({
    box: {
      width: 300,
      maxWidth: '100%',
      paddingTop: 16,
      borderRadius: 8,
      overflow: 'hidden',
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    title: { ...texts(theme).heading, textAlign: 'center' },
    row: {
      minHeight: 30,
      marginTop: 12,
      paddingHorizontal: 20,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      gap: 8,
    },
    label: texts(theme).body,
    field: {
      width: 170,
      height: 30 * ScreenScale.heightScale(),
      ...plainField,
      paddingHorizontal: 8,
      borderWidth: 1,
      borderRadius: 4,
      borderColor: colors.qk_primaryBorderColor,
    },
    text: { ...texts(theme).body, color: colors.qk_primaryInfoColor },
    choice: {
      flex: 1,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
    },
    fault: {
      ...texts(theme).caption,
      marginTop: 4,
      marginRight: 20,
      textAlign: 'right',
      color: colors.qk_redColor,
    },
    buttons: {
      height: 47,
      marginTop: 18,
      flexDirection: 'row',
      borderTopWidth: line,
      borderTopColor: colors.qk_primaryBorderColor,
    },
    button: { flex: 1, alignItems: 'center', justifyContent: 'center' },
    divider: { width: line, backgroundColor: colors.qk_primaryBorderColor },
    cancel: { ...caption, color: colors.qk_secondaryInfoColor },
    confirm: caption,
    disabled: { color: colors.qk_tertiaryInfoColor },
  });
}
