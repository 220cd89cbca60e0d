import type { ComponentProps } from 'react';
import { StyleSheet } from 'react-native';
import { ConfirmButton } from './ConfirmButton';

/** The main button below a page or form, as wide as its rows. */
export function FormFooter(props: Omit<ComponentProps<typeof ConfirmButton>, 'style'>) {
  return <ConfirmButton {...props} style={styles.button} />;
}

const styles = StyleSheet.create({ button: { marginHorizontal: 16, marginVertical: 12 } });
