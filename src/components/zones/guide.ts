export const drawingSteps = [
  { title: '添加区域', description: '在左边面板中单击添加区域哦~' },
  { title: '绘制', description: '在地图上用鼠标左键单击选择三个点找到大概区域' },
  { title: '调整', description: '在地图上用鼠标左键拖动顶点完成区域调整 单击空心顶点可以删除顶点 鼠标右键结束调整' },
]
export const feeStep = { title: '设置费用', description: '在左边面板中单击区域的编辑按钮填写配送费用' }
export const savingStep = { title: '保存', description: '在左边面板中单击保存区域就可以啦~' }
/** The form around the map saves the zones. */
export const formStep = { title: '保存', description: '区域会随设置一起保存' }
