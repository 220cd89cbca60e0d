/*
 * Lets the user name a crowd and set the ranges that define it, for a new crowd or an existing
 * one. A CustomCrowdStore made for the id holds everything that is entered, and CareEditorPage is
 * given the functions for loading, checking and saving it. The name cell and the condition rows
 * write straight to that store. After saving, the caller's onSaved gets the new name.
 */
import { observer } from 'mobx-react-lite';
import { useCallback, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { nameFault } from '../../core/texts/nameFault';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { CareEditorPage } from '../care/CareEditorPage';
import { ConditionRow } from './ConditionRow';
import { CustomCrowdStore } from './CustomCrowdStore';

interface Params {
  /** Unset for a new crowd. */
  id?: number;
  /**
   * Gets the name without the spaces around it, as it was sent to the server.
   */
  onSaved?: (name: string) => void;
}

/** Defines a crowd by ranges that its customers lie in. */
export const CustomCrowdEditScreen = observer(function CustomCrowdEditScreen(
  props: ScreenProps<Params | undefined>,
) {
  // The page can be opened with no params at all; the id is then undefined and the crowd a new
  // one.
  const { id, onSaved } = props.route.params ?? {};
  const styles = withPropsStyles(useTheme(), getStyles);
  // Made once, with the id of the first render, so what has been typed survives each further
  // render.
  const [store] = useState(() => new CustomCrowdStore(id));
  // Stays the same function from render to render, so an effect that depends on it doesn't load
  // again and overwrite what was typed.
  const load = useCallback(() => store.load(), [store]);
  // hasChanges and fault go in as functions, so they answer for the moment of asking and not for
  // the last render. The limit of 10 for the name is checked by this cell alone; the store asks
  // only that the name isn't blank.
  return (
    <CareEditorPage
      {...props}
      title={t(id ? 'editCustomCrowd' : 'addCustomCrowd')}
      isReady={store.isReady}
      hasChanges={() => store.hasChanges}
      load={load}
      fault={() => store.fault}
      save={() => store.save()}
      onSaved={() => onSaved?.(store.name.trim())}
    >
      <FormEditorCell
        title={t('groupName')}
        showErrorToast={false}
        onValueChangeCheck={(text) => nameFault(text, 10)}
        value={store.name}
        placeholder={t('inputGroupName')}
        onValueChange={(name) => store.setName(name)}
      />
      <SeparatorLine height={10} transparent />
      <View style={styles.head}>
        <Text style={styles.heading}>{t('cusInfo')}</Text>
        <Text style={styles.hint}>{t('matchCusLimit')}</Text>
      </View>
      {store.conditions.map((condition) => (
        <ConditionRow key={condition.code} store={store} condition={condition} />
      ))}
    </CareEditorPage>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    head: {
      height: 50,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 10,
      paddingHorizontal: 16,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    heading: text.heading,
    hint: text.caption,
  });
}
