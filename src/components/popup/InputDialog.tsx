import { type ParamListBase, type RouteProp, StackActions } from '@react-navigation/native';
import type { StackNavigationProp } from '@react-navigation/stack';
import { useEffect, useRef, useState } from 'react';
import {
  Animated,
  Easing,
  type KeyboardTypeOptions,
  StyleSheet,
  Text,
  TextInput,
  View,
} from 'react-native';
import { KeyboardAwareScrollView } from 'react-native-keyboard-controller';
import { t } from '../../core/texts/i18n';
import { animatesNatively } from '../../platform/animatesNatively';
import { isNumberKeyboard } from '../../platform/numberKeyboard';
import { stillness } from '../../platform/stillness';
import { DebouncedTouchable } from '../form/DebouncedTouchable';
import { savePress, unlessRefused } from '../form/endEditing';
import { NumberInput } from '../form/NumberInput';
import { plainField } from '../form/plainField';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';
import { checkRules, type InputRule } from './checkRules';

export interface InputDialogParams {
  title: string;
  /** Shown above the field, for comparison. */
  previousValue?: string;
  defaultValue?: string;
  placeholder?: string;
  unit?: string;
  keyboardType?: KeyboardTypeOptions;
  rules?: InputRule[];
  onValueChange: (value: string) => void;
}

interface Props {
  route: RouteProp<{ InputDialogScreen: InputDialogParams }, 'InputDialogScreen'>;
  navigation: StackNavigationProp<ParamListBase>;
}

const CLOSING_MS = 180;

/** Asks for a value that must keep rules, as a screen of its own. */
export function InputDialogScreen(props: Props) {
  return (
    <KeyboardAwareScrollView
      keyboardShouldPersistTaps="handled"
      contentContainerStyle={screenStyles.content}
    >
      <InputDialog {...props} />
    </KeyboardAwareScrollView>
  );
}

export function InputDialog({ route, navigation }: Props) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { params } = route;
  const isNumber = isNumberKeyboard(params.keyboardType);
  const Field = isNumber ? NumberInput : TextInput;
  const [value, setValue] = useState(params.defaultValue ?? '');
  const [error, setError] = useState('');
  const [shown] = useState(() => new Animated.Value(1));
  const [shift] = useState(() => new Animated.Value(0));
  const latestRoute = useRef(route);
  latestRoute.current = route;
  // One for each time that the dialog is opened: what an earlier opening began is dropped.
  const opening = useRef({ isBusy: false });

  // biome-ignore lint/correctness/useExhaustiveDependencies: new parameters open the dialog anew
  useEffect(() => {
    opening.current = { isBusy: false };
    shown.setValue(1);
    return () => {
      opening.current = { isBusy: true };
    };
  }, [params, shown]);

  function animate(
    animated: Animated.Value,
    toValue: number,
    duration: number,
    easing = Easing.linear,
  ) {
    return Animated.timing(animated, {
      toValue,
      duration: stillness.isWanted ? 0 : duration,
      easing,
      useNativeDriver: animatesNatively,
    });
  }

  function close() {
    const closing = opening.current;
    const navigator = navigation.getState()?.key;
    animate(shown, 0, 160, Easing.in(Easing.quad)).start();
    setTimeout(() => {
      if (opening.current !== closing) return;
      const { key, name } = latestRoute.current;
      if (key === route.key && name === route.name && navigation.getState()?.key === navigator) {
        navigation.dispatch({ ...StackActions.pop(1), source: route.key, target: navigator });
        return;
      }
      closing.isBusy = false;
      Animated.spring(shown, { toValue: 1, useNativeDriver: animatesNatively }).start();
    }, CLOSING_MS);
  }

  function handleCancel() {
    if (opening.current.isBusy) return;
    opening.current.isBusy = true;
    close();
  }

  async function handleConfirm() {
    const confirmed = opening.current;
    if (confirmed.isBusy) return;
    confirmed.isBusy = true;
    try {
      const wrong = await checkRules(value, params.rules);
      if (opening.current !== confirmed) return;
      setError(wrong);
      if (!wrong) {
        close();
        params.onValueChange(value);
        return;
      }
      Animated.sequence([1, -1, 0].map((side) => animate(shift, side, 60))).start();
      confirmed.isBusy = false;
    } catch (failure) {
      confirmed.isBusy = false;
      throw failure;
    }
  }

  return (
    <Animated.View
      role="dialog"
      style={[
        styles.box,
        {
          opacity: shown,
          transform: [
            { translateX: Animated.multiply(shift, 8) },
            { scale: shown.interpolate({ inputRange: [0, 1], outputRange: [0.95, 1] }) },
          ],
        },
      ]}
    >
      <Text style={styles.title}>{params.title}</Text>
      {!!params.previousValue && <Text style={styles.previous}>{params.previousValue}</Text>}
      <View style={styles.field}>
        <Field
          autoFocus
          style={styles.input}
          value={value}
          onChangeText={setValue}
          placeholder={params.placeholder}
          placeholderTextColor={colors.qk_quaternaryInfoColor}
          selectionColor={colors.qk_primaryColor}
          keyboardType={params.keyboardType}
          {...(isNumber && { canBeNegative: true })}
        />
        {!!params.unit && <Text style={styles.unit}>{params.unit}</Text>}
      </View>
      {!!error && <Text style={styles.error}>{error}</Text>}
      <View style={styles.footer}>
        <DebouncedTouchable role="button" style={styles.button} onPress={handleCancel}>
          <Text style={styles.cancel}>{t('cancel')}</Text>
        </DebouncedTouchable>
        <View style={styles.divider} />
        <DebouncedTouchable
          role="button"
          style={styles.button}
          {...savePress}
          onPress={() => unlessRefused(handleConfirm)}
        >
          <Text style={styles.confirm}>{t('confirm')}</Text>
        </DebouncedTouchable>
      </View>
    </Animated.View>
  );
}

const screenStyles = StyleSheet.create({
  content: { flexGrow: 1, alignItems: 'center', justifyContent: 'center' },
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    box: {
      width: 300,
      maxWidth: '100%',
      borderRadius: 16,
      overflow: 'hidden',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    title: { ...text.name, marginTop: 20, textAlign: 'center' },
    previous: {
      ...text.body,
      textAlign: 'center',
      color: colors.qk_quaternaryInfoColor,
    },
    field: {
      flexDirection: 'row',
      alignItems: 'center',
      height: 44,
      marginTop: 20,
      marginHorizontal: 20,
      paddingHorizontal: 8,
      borderWidth: 1,
      borderRadius: 8,
      borderColor: colors.qk_primaryBorderColor,
    },
    input: {
      ...text.body,
      ...plainField,
      flex: 1,
      color: colors.qk_primaryInfoColor,
    },
    unit: { ...text.body, color: colors.qk_quaternaryInfoColor },
    error: { ...text.caption, marginHorizontal: 20, color: colors.qk_redColor },
    footer: {
      flexDirection: 'row',
      height: 50,
      marginTop: 20,
      borderTopWidth: 1,
      borderTopColor: colors.qk_primaryBorderColor,
    },
    button: { flex: 1, alignItems: 'center', justifyContent: 'center' },
    divider: { width: 1, backgroundColor: colors.qk_primaryBorderColor },
    cancel: text.name,
    confirm: { ...text.name, color: colors.qk_primaryColor },
  });
}
