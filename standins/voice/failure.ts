/** An error as the SDK throws it. */
export class RtcError extends Error {
  override name = 'RtcError';
  readonly code: number;
  /**
   * A finer reason beneath `code`. The client, for example, pairs INVALID_OPERATION with 5106 when
   * the denoiser is started while the microphone is off.
   */
  readonly extraCode?: number;

  constructor(code: number, message: string, extraCode?: number) {
    super(message);
    this.code = code;
    this.extraCode = extraCode;
  }
}

export const ERROR_CODE = {
  INVALID_PARAMETER: 5000,
  INVALID_OPERATION: 5100,
  ENV_NOT_SUPPORTED: 5200,
  DEVICE_ERROR: 5300,
  SERVER_ERROR: 5400,
  OPERATION_FAILED: 5500,
  OPERATION_ABORT: 5998,
  UNKNOWN_ERROR: 5999,
};
