/** Whether the device lets the application keep secrets and data. */
export const isSecureAddress = true;
