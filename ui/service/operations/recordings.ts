import { del, get, post, put } from '../operation.ts';

export const getApiRecordings = get()('/api/recordings');
export const postApiRecordings = post<unknown, unknown>()('/api/recordings');
export const getApiRecordingsById = get()('/api/recordings/{id}');
export const deleteApiRecordingsById = del()('/api/recordings/{id}');
export const getApiRecordingsByIdDownload = get()('/api/recordings/{id}/download');
export const putApiRecordingsByIdStop = put()('/api/recordings/{id}/stop');
