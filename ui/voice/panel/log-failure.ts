/** The panel only logs what fails: the operations tell the user themselves. `work.catch(logFailure('退出语音失败:'))` */
export const logFailure = (text: string) => (error: unknown) => console.error('[VoiceControlPanel]', text, error);
