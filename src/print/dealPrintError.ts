/** Tells why nothing is printed, and how that can be helped. */
export async function dealPrintError(error: Error) {
  const { PeripheralsErrorDealSvc } = await import('./bluetooth/PeripheralsErrorDealSvc');
  await PeripheralsErrorDealSvc.getInstance().dealError(error);
}
