/*
 * Turns typed text into codes for a `ScanRun`. A hardware scanner and a person share the one text
 * field, and both Enter and the button go through `handOn`, which empties the field and queues the
 * code with `run.read`. The page doesn't wait for the result: the run works through its queue in
 * order. Keeping the focus in the field between codes is what lets a scanner go on without a touch
 * on the screen.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, TextInput, View } from 'react-native';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { keepFocus } from '../../components/form/keepFocus';
import { plainField } from '../../components/form/plainField';
import { IconFont } from '../../components/icons/IconFont';
import type { ScanTask } from '../../components/scan/ScanAdaptor';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { t } from '../../core/texts/i18n';
import type { ScanRun } from './ScanRun';

interface Props {
  run: ScanRun;
  adaptor: ScanTask;
  isCameraMissing: boolean;
}

/** For codes that a scanner reads, or that are typed because their label is damaged. */
export const ScanGunScreen = observer(function ScanGunScreen(props: Props) {
  const { run, adaptor, isCameraMissing } = props;
  // Not every task can describe its last result; without the method, or with an empty text, the
  // line under the field is left out.
  const last = adaptor.describeLast?.();
  const [typed, setTyped] = useState('');

  function handOn() {
    const code = typed.trim();
    // Emptied before the code is handed on, not once it is done: otherwise the next code would be
    // typed on behind this one while it still waits for its turn.
    setTyped('');
    // Enter also arrives with a blank field, where the button is disabled. The run would take an
    // empty code for a failed scan and set a problem.
    if (code) run.read(code);
  }

  return (
    <View style={styles.page}>
      <IconFont name="zhifu-saomaqiang" size={64} color="#FFF" />
      <Text style={styles.hint}>{t(isCameraMissing ? 'cameraMissing' : 'scanOrTypeCode')}</Text>
      <View style={styles.typing}>
        <TextInput
          style={styles.input}
          value={typed}
          onChangeText={setTyped}
          placeholder={t('typeCode')}
          accessibilityLabel={t('typeCode')}
          placeholderTextColor="#9ba1aa"
          // A scanner types into whatever has the focus.
          autoFocus
          autoCapitalize="none"
          autoCorrect={false}
          // The newer `submitBehavior` means nothing to browsers: there the next code would be lost.
          blurOnSubmit={false}
          onSubmitEditing={handOn}
        />
        <View {...keepFocus}>
          <ConfirmButton
            style={styles.confirm}
            text={t('confirm')}
            disabled={!typed.trim()}
            onClick={handOn}
          />
        </View>
      </View>
      {last ? <Text style={styles.last}>{last}</Text> : null}
    </View>
  );
});

const styles = StyleSheet.create({
  page: { alignItems: 'center', gap: 20, paddingTop: 60, paddingHorizontal: 20 },
  hint: { textAlign: 'center', fontSize: ScreenScale.fontSize(15), color: '#FFF' },
  last: { textAlign: 'center', fontSize: ScreenScale.fontSize(17), lineHeight: 26, color: '#FFF' },
  typing: {
    alignSelf: 'center',
    width: '100%',
    maxWidth: 480,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
  },
  input: {
    flex: 1,
    minWidth: 0,
    ...plainField,
    height: 44,
    paddingHorizontal: 16,
    borderRadius: 22,
    fontSize: ScreenScale.fontSize(15),
    backgroundColor: '#ffffff1f',
    color: '#FFF',
  },
  confirm: { width: 88 },
});
