import { app, dialog } from 'electron'
import { autoUpdater } from 'electron-updater'

/**
 * Looks for a new version once. The updater reports a download as ready only after its digest, and its signature where the system has them, proved right.
 * Failures show nothing: the console keeps working as it is.
 */
export async function checkForUpdates() {
  if (!app.isPackaged) return
  autoUpdater.on('error', () => {})
  autoUpdater.on('update-available', () => {
    void dialog.showMessageBox({
      type: 'info',
      title: '发现新版本',
      message: '有新版本可用，正在后台下载，下载完成后将提示重启。',
    })
  })
  autoUpdater.on('update-downloaded', async () => {
    const { response } = await dialog.showMessageBox({
      type: 'info',
      title: '更新已就绪',
      message: '新版本已下载完成，点击确定重启并安装。',
      buttons: ['立即重启', '稍后'],
      cancelId: 1,
    })
    if (response === 0) autoUpdater.quitAndInstall()
  })
  try {
    await (
      await autoUpdater.checkForUpdates()
    )?.downloadPromise
  } catch {
    // The updater has written it down.
  }
}
