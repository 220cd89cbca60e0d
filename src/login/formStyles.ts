/*
 * Shares the style of the large form button; its radius is half its height, for round ends.
 */
import { StyleSheet } from 'react-native';

export const formStyles = StyleSheet.create({
  button: { height: 50, borderRadius: 25, marginTop: 28, marginBottom: 20 },
});
